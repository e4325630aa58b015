#pragma once

#include "game/hud/status/HUDBase.h"
#include "game/stats/records/MatchStatsToken.h"

#include <optional>
#include <vector>

// Victory and defeat poses of the first-person hands, at the end of a round and of the match.
class HandsPoseHandling final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription&) {}
	void HandleEnabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}
	void OnGameStateChange() override;

private:
	using Teams = std::vector<ClientGameRoundStatsHolder>;

	void OnClientMatchStatsChanged(const Teams& inTeams, const ClientIndividualStatsHolder& inPlayer,
	                               float inRoundTime);
	void PoseAfterRound();
	void SetRoundEndHandPose();
	static void SetRoundEndHandPose(const ClientGameRoundStatsHolder& inLeft,
	                                const ClientGameRoundStatsHolder& inRight);

	std::optional<Teams> m_ClientGameStatsHolders; // of the round that has ended
};
