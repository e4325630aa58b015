#include "game/hud/round/HandsPoseHandling.h"

#include "engine/core/Fields.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/stats/records/MatchStatsHolderClient.h"

using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<HandsPoseHandling> HANDS_POSE_REGISTRATION("HandsPoseHandling");

WeaponID PoseFor(bool inIsPolice, WeaponID inWeapon, bool inIsWinner)
{
	if (!inIsPolice)
	{
		return inIsWinner ? WeaponID::HeistersWin : WeaponID::HeistersLose;
	}
	if (WeaponDefs::IsHeavyUnitsWeapon(inWeapon))
	{
		return inIsWinner ? WeaponID::BulldozerWin : WeaponID::BulldozerLose;
	}
	return inIsWinner ? WeaponID::CopsWin : WeaponID::CopsLose;
}

} // namespace

void HandsPoseHandling::HandleEnabled()
{
	HUDBase::HandleEnabled();
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		Listen(stats->OnClientMatchStatsChanged, &HandsPoseHandling::OnClientMatchStatsChanged);
	}
}

void HandsPoseHandling::OnClientMatchStatsChanged(const Teams& inTeams, const ClientIndividualStatsHolder&, float)
{
	m_ClientGameStatsHolders = inTeams;
	PoseAfterRound();
}

void HandsPoseHandling::OnGameStateChange()
{
	HUDBase::OnGameStateChange();
	PoseAfterRound();
}

// The statistics may arrive before or after the state.
void HandsPoseHandling::PoseAfterRound()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || !mode->IsShowingResults())
	{
		return;
	}
	SetRoundEndHandPose();
	if (mode->GameState() == GameModeBase::GameModeState::Stats)
	{
		m_ClientGameStatsHolders.reset(); // the end of the match needs those of its own round
	}
}

void HandsPoseHandling::SetRoundEndHandPose()
{
	if (m_ClientGameStatsHolders && m_ClientGameStatsHolders->size() >= 2)
	{
		SetRoundEndHandPose((*m_ClientGameStatsHolders)[0], (*m_ClientGameStatsHolders)[1]);
	}
}

void HandsPoseHandling::SetRoundEndHandPose(const ClientGameRoundStatsHolder&, const ClientGameRoundStatsHolder&)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	WeaponSelector* hands = player != nullptr ? player->WeaponSelector() : nullptr;
	const MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance();
	if (hands == nullptr || stats == nullptr || player->PlayerState() == nullptr || player->PlayerState()->IsDeath())
	{
		return;
	}
	const WeaponController* held = hands->GetCurrentWeaponController();
	const WeaponID pose = PoseFor(IsPolice(), held != nullptr ? held->m_WeaponID : WeaponID::Error,
	                              MatchStatsHolderClient::DidThisClientWinRound());
	hands->SelectWeapon(pose, false);
}
