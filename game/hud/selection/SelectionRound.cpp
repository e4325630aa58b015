#include "game/hud/selection/SelectionRound.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Label.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/host/NetGameStateEventListener.h"

std::string SelectionRound::Upper(const std::string& inKey)
{
	return engine::ToUpper(HUDTexts::Get(inKey));
}

std::string SelectionRound::GetRoundNumber()
{
	using State = GameModeBase::GameModeState;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || mode->GameState() >= State::Quit)
	{
		return {};
	}
	return mode->GameState() < State::Stats ? "1" : "2";
}

std::string SelectionRound::GetRound()
{
	const std::string round = Upper("Character_Selection_Round");
	return GameDefs::GameMode::IsCasual() ? round : round + " " + GetRoundNumber();
}

std::string SelectionRound::GetRoundName()
{
	return GameDefs::GameMode::IsCasual() ? Upper("Character_Selection_Casual_Round") : GetRound();
}

std::string SelectionRound::GetTimerText()
{
	return GetRound() + " " + Upper("Character_Selection_Round_Suffix");
}

engine::Task SelectionRound::Countdown(engine::Ref<engine::Label> outText, int inSeconds, std::shared_ptr<int> ioTaskID,
                                       std::function<void()> inAtEnd)
{
	const int id = ++*ioTaskID;
	// Ends a second before the server's selection time. Otherwise a choice in the last moment would arrive too late.
	for (int seconds = inSeconds - 1; seconds > 0; --seconds)
	{
		BuildStats::SetText(outText, std::to_string(seconds));
		co_await ReadingSeconds(1.0); // the server doesn't wait for slow clients
		if (*ioTaskID != id)
		{
			co_return;
		}
	}
	BuildStats::SetText(outText, "0");
	inAtEnd();
}

std::size_t SelectionRound::BuildIndex(MultiplayerDefs::Side inSide, int inIndex)
{
	const int offset = inSide == MultiplayerDefs::Side::SideBlue ? GameModeBase::NumberOfLoadouts : 0;
	return static_cast<std::size_t>(inIndex + offset);
}

void SelectionRound::Speak(PlayerDefs::PlayerCharacter inCharacter)
{
	if (PlayerChatterManager* chatter = PlayerChatterManager::Instance())
	{
		chatter->PlayOnSelf(ChatterType::CharacterSelection, false, inCharacter);
	}
}

void SelectionRound::SendRequest(int inIndex)
{
	try
	{
		NetGameStateEventListener::SendRequestEvent(inIndex);
	}
	catch (const std::exception& error)
	{
		engine::Log::Warning(error.what());
	}
}

void SelectionRound::SetActive(const std::vector<engine::Ref<engine::SceneObject>>& outObjects, bool inIsActive)
{
	for (const engine::Ref<engine::SceneObject>& object : outObjects)
	{
		if (object)
		{
			object->SetActive(inIsActive);
		}
	}
}
