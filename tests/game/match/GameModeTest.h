/*
 * Pushes a running match into the situation a test needs, by setting the drills' states or making
 * both players leave in the second round, and reads a client's character. The match, its clients
 * and the running of time come from ServerMatch.
 */
#pragma once

#include "game/match/bots/BotHolder.h"
#include "game/match/heist/Drill.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/server/host/NetGameStateEventListener.h"
#include "game/stats/analytics/ClientLeaveWatcher.h"

#include "tests/game/match/ServerMatch.h"

class GameModeTest : public ServerMatch
{
protected:
	static Drill& ChosenDrill(std::size_t inIndex) { return *Mode().ChosenDrills().at(inIndex); }
	static void SetDrills(Drill::DrillState inState)
	{
		// The loop runs over a copy of the list, so it stays valid even if a state change alters
		// the mode's own choice.
		const std::vector<engine::Ref<Drill>> drills = Mode().ChosenDrills();
		for (const engine::Ref<Drill>& drill : drills)
		{
			drill->SetState(inState);
		}
	}

	// Whether the match counts as finished, and is rewarded, if both players leave the second round with that many
	// seconds left.
	bool IsRewarded(int inSecondsLeft)
	{
		StartDuel();
		// EXPECT, because ASSERT returns without a value and can't stand in a function that
		// returns bool.
		EXPECT_TRUE(RunUntil(State::RoundOne));
		SetDrills(Drill::DrillState::Finished);
		EXPECT_TRUE(RunUntil(State::RoundTwo));
		Mode().SetSecondsLeft(inSecondsLeft);
		Leave("Robin");
		Leave("Olga");
		Run(0.1);
		return ClientLeaveWatcher::Instance()->IsMatchFinished();
	}

	static PlayerDefs::PlayerCharacter CharacterOf(const std::string& inId)
	{
		const engine::NetEntity* player = Client(inId).m_Player.Get();
		const auto* token = player != nullptr ? dynamic_cast<const PlayerToken*>(player->AttachToken().get()) : nullptr;
		// Unknown also stands for a missing player entity and for a token of another type.
		return token != nullptr ? token->PlayerCharacter : PlayerDefs::PlayerCharacter::Unknown;
	}
};
