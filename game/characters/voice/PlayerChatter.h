#pragma once

#include "game/defs/characters/PlayerCharacter.h"
#include "game/fx/audio/AudioMixerController.h"
#include "game/fx/audio/ChatterType.h"

#include <optional>
#include <string>

namespace DataParsing
{
class DataNode;
}

// Voice lines of player characters for game events. Each event has several, of which one is picked at random. The table
// is loaded on first use.
class PlayerChatter
{
public:
	struct Line
	{
		std::string SpeechId;
		bool Is2D = false; // not positional; for results
	};

	// inPlayer can be nullptr. Does nothing on a server.
	static void Play(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject* inPlayer,
	                 AudioMixerController::AudioGroup inGroup);
	// Repeats the last line less often than others. Returns std::nullopt if the event has no line.
	static std::optional<Line> ChooseRandomSpeech(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter,
	                                              const std::string& inLastPlayed);
	// ID of the line that the player's own character is saying, or an empty string.
	static std::string PresentLine(const engine::SceneObject& inPlayer);
	static bool IsLineOf(ChatterType inType, const std::string& inSpeechId);
	// The local player's lines also play during other speech.
	static bool CanPlay(AudioMixerController::AudioGroup inGroup);
	// Skips an immediate repetition once, unless inIsForced is set.
	static void PlayChatter(const std::string& inSpeechId, engine::SceneObject* inTalkingObject,
	                        AudioMixerController::AudioGroup inGroup, bool inIsForced);

private:
	static void LoadTable();
	static void LoadChatType(const DataParsing::DataNode& inEntry);

	static inline bool s_TableLoaded = false;
	static inline std::string s_LastPlayed;
};
