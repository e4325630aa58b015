/*
 * Picks a voice line for a game event and character from a JSON table and hands it to
 * SpeechManager as background speech. Play runs the whole path: it chooses a line, settles the
 * audio group, asks CanPlay and then calls PlayChatter. The table maps event to character to line
 * IDs and is loaded by the first choice of a line. s_LastPlayed links one call to the next, so
 * that repetitions become rarer.
 */
#include "game/characters/voice/PlayerChatter.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/characters/voice/SpeechManager.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/core/data/DataNodeJson.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"

#include <algorithm>
#include <map>
#include <vector>

using DataParsing::DataNode;
using DataParsing::DataNodeJson;
using PlayerDefs::PlayerCharacter;
using AudioGroup = AudioMixerController::AudioGroup;

namespace
{

constexpr const char* TABLE = "Sounds/Speech/chatter";
// These voices always come over the radio.
constexpr const char* RADIO_VOICES[] = {"Vessek", "CaptainHollard"};

using Lines = std::vector<std::string>;
using CharacterLines = std::map<PlayerCharacter, Lines>;
// IsLineOf reads this without loading it, so it finds nothing until ChooseRandomSpeech has run
// once.
std::map<ChatterType, CharacterLines> g_ChatterData;

bool IsResult(ChatterType inType)
{
	return inType == ChatterType::WinMatch || inType == ChatterType::LooseMatch || inType == ChatterType::WinRound ||
	       inType == ChatterType::LooseRound;
}

Lines ParseList(const DataNode& inNode)
{
	Lines lines;
	for (const DataNode& line : inNode)
	{
		if (line.Content && !line.Content->empty())
		{
			lines.push_back(*line.Content);
		}
	}
	return lines;
}

} // namespace

void PlayerChatter::Play(ChatterType inType, PlayerCharacter inCharacter, engine::SceneObject* inPlayer,
                         AudioGroup inGroup)
{
	if (NetworkingUtilities::IsServer())
	{
		return;
	}
	const PlayerCharacter character = inCharacter == PlayerCharacter::Unknown ? PlayerCharacter::Marlow : inCharacter;
	const std::optional<Line> line = ChooseRandomSpeech(inType, character, s_LastPlayed);
	if (!line)
	{
		return;
	}
	for (const char* voice : RADIO_VOICES)
	{
		// The ID only has to contain the voice's name. The group changes before CanPlay is asked,
		// so a radio voice can't talk over other speech even if the caller passed SpeechFPV.
		inGroup = line->SpeechId.find(voice) != std::string::npos ? AudioGroup::SpeechRadio : inGroup;
	}
	if (CanPlay(inGroup))
	{
		// Forced because the choice above has already dealt with repetition; a second check could
		// silence the event.
		PlayChatter(line->SpeechId, line->Is2D ? nullptr : inPlayer, inGroup, true);
	}
}

std::optional<PlayerChatter::Line> PlayerChatter::ChooseRandomSpeech(ChatterType inType, PlayerCharacter inCharacter,
                                                                     const std::string& inLastPlayed)
{
	if (!s_TableLoaded)
	{
		LoadTable();
	}
	const auto type = g_ChatterData.find(inType);
	if (type == g_ChatterData.end())
	{
		return std::nullopt;
	}
	const auto character = type->second.find(inCharacter);
	if (character == type->second.end() || character->second.empty())
	{
		return std::nullopt;
	}
	const Lines& lines = character->second;
	const auto pick = [&lines] {
		return lines[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(lines.size())))];
	};
	const std::string line = pick();
	// A repeated line is drawn again once, and the second draw counts whatever it is. With four
	// equally likely lines, the last one returns with a chance of 1/16 instead of 1/4. A single
	// line is repeated each time.
	return Line{line != inLastPlayed ? line : pick(), IsResult(inType)};
}

std::string PlayerChatter::PresentLine(const engine::SceneObject& inPlayer)
{
	for (const SpeechSoundSource* voice : inPlayer.GetComponents<SpeechSoundSource>())
	{
		if (voice->AudioGroup() == AudioGroup::SpeechFPV && voice->IsPlaying())
		{
			return voice->SpeechId();
		}
	}
	return {};
}

bool PlayerChatter::IsLineOf(ChatterType inType, const std::string& inSpeechId)
{
	const auto type = g_ChatterData.find(inType);
	// Searches the lines of all characters, so the caller needn't know who is speaking. An empty
	// ID doesn't match, as ParseList drops empty lines.
	return type != g_ChatterData.end() &&
	       std::any_of(type->second.begin(), type->second.end(), [&inSpeechId](const auto& inCharacter) {
		       const Lines& lines = inCharacter.second;
		       return std::find(lines.begin(), lines.end(), inSpeechId) != lines.end();
	       });
}

bool PlayerChatter::CanPlay(AudioGroup inGroup)
{
	// Chatter doesn't count as active speech because PlayChatter requests it as background.
	// Several other players can thus talk at once, while a foreground line keeps them silent.
	return !GameDefs::GameMode::IsTutorial() && SpeechManager::Instance() != nullptr &&
	       (inGroup == AudioGroup::SpeechFPV || !SpeechManager::AnySpeechActive());
}

void PlayerChatter::PlayChatter(const std::string& inSpeechId, engine::SceneObject* inTalkingObject, AudioGroup inGroup,
                                bool inIsForced)
{
	if (inSpeechId.empty())
	{
		return;
	}
	if (!inIsForced && inSpeechId == s_LastPlayed)
	{
		// Forgetting the line lets it pass the next time: of three unforced requests in a row for
		// the same line, the first and third play.
		s_LastPlayed.clear();
		return;
	}
	s_LastPlayed = inSpeechId;
	SpeechManager::PlaySpeech({.Group = inGroup,
	                           .SpeechId = inSpeechId,
	                           .TalkingObject = inTalkingObject,
	                           .DisablesSubtitles = true,
	                           .IsBackground = true});
}

// --- The table ---

void PlayerChatter::LoadTable()
{
	const std::optional<DataNode> table = DataNodeJson::FromJsonResource(TABLE, DataNodeJson::OuterNode::Keep);
	if (!table)
	{
		engine::Log::Error("Can't load the chatter table " + std::string(TABLE));
		// The flag stays unset, so the next request tries to load the table again.
		return;
	}
	for (const DataNode& entry : *table)
	{
		LoadChatType(entry);
	}
	// Set even if single entries were rejected; those have been logged and aren't tried again.
	s_TableLoaded = true;
}

void PlayerChatter::LoadChatType(const DataNode& inEntry)
{
	const std::string id = inEntry.FindValue("ID").value_or("");
	if (id.empty())
	{
		engine::Log::Error("Can't find ID in the chat data!");
		return;
	}
	const std::optional<ChatterType> type = engine::EnumFromName<ChatterType>(id);
	if (!type)
	{
		engine::Log::Error("Can't parse " + id + " as chat type!");
		return;
	}
	// The first entry of a type wins, and later ones are dropped as a whole.
	if (g_ChatterData.contains(*type))
	{
		engine::Log::Error(id + " already parsed as chatter!");
		return;
	}
	CharacterLines& characters = g_ChatterData[*type];
	for (const DataNode& node : inEntry)
	{
		const std::string name = node.Name.value_or("");
		if (name == "ID")
		{
			continue;
		}
		const std::optional<PlayerCharacter> character = engine::EnumFromName<PlayerCharacter>(name);
		// When a character appears twice, emplace keeps the first list and reports false, which
		// leads to the same error as an unknown name.
		if (!character || !characters.emplace(*character, ParseList(node)).second)
		{
			engine::Log::Error("Failed parsing chatter data for item " + name);
		}
	}
}
