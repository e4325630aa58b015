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

// What the players' characters say at which moment: one of several lines, picked from the table of all of them, which
// is read when somebody first speaks.
class PlayerChatter
{
public:
	struct Line
	{
		std::string SpeechId;
		bool Is2D = false; // for the player's own ear: results
	};

	// None for a body that isn't there. Silent on a server.
	static void Play(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject* inPlayer,
	                 AudioMixerController::AudioGroup inGroup);
	// Rather not the last one played.
	static std::optional<Line> ChooseRandomSpeech(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter,
	                                              const std::string& inLastPlayed);
	// What the player is saying himself, by its id; empty while he is silent.
	static std::string PresentLine(const engine::SceneObject& inPlayer);
	static bool IsLineOf(ChatterType inType, const std::string& inSpeechId);
	// The local player's own words are never held back by other speech.
	static bool CanPlay(AudioMixerController::AudioGroup inGroup);
	// The same line again is left out once, unless it is forced.
	static void PlayChatter(const std::string& inSpeechId, engine::SceneObject* inTalkingObject,
	                        AudioMixerController::AudioGroup inGroup, bool inIsForced);

private:
	static void LoadTable();
	static void LoadChatType(const DataParsing::DataNode& inEntry);

	static inline bool s_TableLoaded = false;
	static inline std::string s_LastPlayed;
};
