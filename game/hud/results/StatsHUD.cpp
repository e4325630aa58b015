#include "game/hud/results/StatsHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Unicode.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/core/scene/AppPauseWatcher.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/results/EndScreenHUD.h"
#include "game/hud/results/FinalResultHUD.h"
#include "game/hud/results/RankProgressHUD.h"
#include "game/hud/results/ResultBanner.h"
#include "game/hud/results/StatsHolderHUD.h"
#include "game/hud/selection/MapBGLoaderHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/stats/records/MatchStatsHolderClient.h"
#include "game/stats/results/GameReward.h"

using engine::UiManager;
using GameDefs::GameMode;
using Names = ElementNamesHUD;
using State = GameModeBase::GameModeState;
using AchievementType = MatchStatsHolderClient::AchievementType;

namespace
{

const engine::Registration<StatsHUD> STATS_HUD_REGISTRATION("StatsHUD");

// Times between the screens after a match.
constexpr double SECONDS_OF_FINAL_RESULT = 6.0;
constexpr double SECONDS_BEFORE_LEADERBOARD = 6.0;
constexpr double SECONDS_BEFORE_LAST_SCREEN = 5.0;

bool IsWinner()
{
	return MatchStatsHolderClient::Instance() != nullptr && MatchStatsHolderClient::Instance()->IsWinner();
}

// If both teams have equal points, the best player decides the match. Returns what they were best at, or an empty text
// if the points decided it.
std::string DescribeAchievement(bool inIsWon, AchievementType inAchievement)
{
	if (inAchievement == AchievementType::None)
	{
		return {};
	}
	const char* prefix = inIsWon ? "MostValuablePlayer_StatsVictory" : "MostValuablePlayer_StatsDefeat";
	return engine::ToUpper(HUDTexts::Get(prefix) + ": " +
	                       HUDTexts::Get(MostValuablePlayerToken::AchievmentName(inAchievement)));
}

void ChangeHeight(const engine::Ref<engine::UiRect>& inRect, float inFrom, float inTo)
{
	engine::Tween::Number(inFrom, inTo, 0.5, [inRect](float inHeight) {
		if (inRect)
		{
			inRect->SetSize({inRect->Size().X, inHeight});
		}
	}).SetTarget(*inRect);
}

} // namespace

void StatsHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StatsHolder", &StatsHUD::m_StatsHolder);
	outType.Field("m_RankProgress", &StatsHUD::m_RankProgress);
	outType.Field("m_EndScreen", &StatsHUD::m_EndScreen);
	outType.Field("m_FinalResult", &StatsHUD::m_FinalResult);
	outType.Field("m_RoundEndPose", &StatsHUD::m_RoundEndPose);
	outType.Field("m_FinalResultBanner", &StatsHUD::m_FinalResultBanner);
	outType.Field("m_MidArea", &StatsHUD::m_MidArea);
	outType.Field("m_TotalHeister", &StatsHUD::m_TotalHeister);
	outType.Field("m_TotalCop", &StatsHUD::m_TotalCop);
	outType.Field("m_MapBackground", &StatsHUD::m_MapBackground);
	outType.Field("m_RoundText", &StatsHUD::m_RoundText);
	outType.Field("m_NextRound", &StatsHUD::m_NextRound);
}

// --- Events ---

void StatsHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	if (GameMode::IsCasual() && m_RoundText)
	{
		m_RoundText->SetKey("HUD_ROUND_CLEAR");
		m_NextRound->SetActive(false); // there is no second round
	}
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		Listen(stats->OnClientMatchStatsChanged, &StatsHUD::OnClientMatchStatsChanged);
	}
}

void StatsHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	if (MapBGLoaderHUD* map = MapBGLoaderHUD::Instance())
	{
		map->ClearMapBackground();
	}
}

// Clients that reconnect in `End` get their character together with the results, or shortly after them. These must stay
// visible.
void StatsHUD::InitCurrentClientPlayerGameData()
{
	if (m_ClientGameStatsHolders.empty())
	{
		GameStarted();
	}
	else if (!m_IsTableFilled)
	{
		FillTable();
	}
}

void StatsHUD::GameStarted()
{
	for (const char* name : {Names::FirstRoundEnd, Names::RoundEndPose, Names::SecondRoundEnd, Names::Background})
	{
		UiManager::Hide(name);
	}
}

void StatsHUD::OnClientMatchStatsChanged(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer,
                                         float inRoundTime)
{
	m_ClientGameStatsHolders = inTeams;
	m_ClientIndividualStatsHolder = inPlayer;
	m_RoundTime = inRoundTime;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const State state = mode != nullptr ? mode->GameState() : State::Unknown;
	if (state == State::Stats)
	{
		ShowStats();
	}
	else if (state == State::End)
	{
		ShowEndStats();
	}
}

void StatsHUD::OnGameStateChange()
{
	HUDBase::OnGameStateChange();
	switch (GameManager::CurrentGameMode()->GameState())
	{
	case State::WaitingForRound:
	case State::WaitingForRoundTwo:
		GameStarted();
		m_ClientGameStatsHolders.clear();
		break;
	case State::RoundOne:
	case State::RoundTwo:
		m_WasFirstRound = GameManager::CurrentGameMode()->GameState() == State::RoundOne;
		GameStarted();
		break;
	case State::Stats:
		if (!m_ClientGameStatsHolders.empty())
		{
			ShowStats();
		}
		break;
	case State::End:
		if (!m_ClientGameStatsHolders.empty())
		{
			ShowEndStats();
		}
		break;
	default:
		break;
	}
}

// --- After a round ---

void StatsHUD::ShowStats()
{
	PrepareStats(1);
	StartTask(ShowElements(Names::FirstRoundEnd));
}

bool StatsHUD::IsWithoutSecondRound() const
{
	return GameMode::IsCasual() || m_WasFirstRound;
}

void StatsHUD::ShowEndStats()
{
	if (IsWithoutSecondRound())
	{
		if (!m_IsTableFilled)
		{
			// The client reconnected after `Stats`.
			FillTable();
		}
		ShowFinalStats();
		return;
	}
	PrepareStats(2);
	StartTask(ShowElements(Names::SecondRoundEnd));
	StartTask(StartEndScreen());
}

void StatsHUD::PrepareStats(int inRound)
{
	UiManager::Show(Names::RoundEndPose);
	SetUpRoundEndScreen(inRound);
	const bool isDraw =
	    MatchStatsHolderClient::TotalWinIsDraw(m_ClientGameStatsHolders.at(0), m_ClientGameStatsHolders.at(1));
	if (isDraw && GameMode::IsCasual() && !GameReward::IsRewardReceived())
	{
		StartTask(UpdateDrawResult(inRound));
	}
	if (MapBGLoaderHUD* map = MapBGLoaderHUD::Instance())
	{
		map->LoadMapBackground();
	}
	FillTable();
}

void StatsHUD::FillTable()
{
	m_StatsHolder->SetMatchStats(m_ClientGameStatsHolders, m_ClientIndividualStatsHolder, m_RoundTime);
	m_IsTableFilled = PlayerGameData::CurrentClient() != nullptr;
}

void StatsHUD::SetUpRoundEndScreen(int inRound)
{
	// A match with only one round never ends in a draw, because the best player decides it.
	const bool isDraw = !GameMode::IsCasual() && m_ClientGameStatsHolders.at(0).m_TeamScoreInRound ==
	                                                 m_ClientGameStatsHolders.at(1).m_TeamScoreInRound;
	const bool isWon = isDraw || MatchStatsHolderClient::DidThisClientWinRound();
	const char* const key = isDraw  ? "HUD_ROUND_DRAWN_FORMAT"
	                        : isWon ? "HUD_ROUND_SUCCESS_FORMAT"
	                                : "HUD_ROUND_FAILED_FORMAT";
	const std::string text = GameMode::IsCasual() ? HUDTexts::Get(isWon ? "HUD_ROUND_SUCCESS" : "HUD_ROUND_FAILED")
	                                              : HUDTexts::Fill(key, std::to_string(inRound));
	// It decides the whole match. The winner of its second round may lose that.
	const MatchStatsHolderClient* stats = GameMode::IsCasual() ? MatchStatsHolderClient::Instance() : nullptr;
	m_RoundEndPose->Show(
	    isWon, engine::ToUpper(text),
	    DescribeAchievement(isWon, stats != nullptr ? stats->MatchAchievement() : AchievementType::None));
}

// With equal points, only the server knows the best player, and thus the winner. Updates the banner when the reward has
// arrived.
engine::Task StatsHUD::UpdateDrawResult(int inRound)
{
	while (!GameReward::IsRewardReceived())
	{
		co_await engine::NextFrame();
	}
	SetUpRoundEndScreen(inRound);
}

engine::Task StatsHUD::ShowElements(const char* inName)
{
	// The score table follows, and the server limits the time in which it can be read.
	co_await ReadingSeconds(GameManager::CurrentGameMode()->RoundEndPoseTime());
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const State state = mode != nullptr ? mode->GameState() : State::Unknown;
	if (!m_IsTableFilled && state == State::Stats)
	{
		co_return; // the banner stays until the last screen
	}
	UiManager::Hide(Names::RoundEndPose);
	const bool isOver =
	    state == State::Stats || state == State::Quit || (state == State::End && !IsWithoutSecondRound());
	if (isOver)
	{
		AppPauseWatcher::PassedTime = 0;
		// Otherwise the last kills of the round would shine through the table.
		UiManager::Hide(Names::Log);
		UiManager::Hide(Names::Notification);
		for (const char* name : {Names::MapBackground, Names::Background, inName})
		{
			UiManager::Show(name);
		}
	}
}

// --- After the match ---

engine::Task StatsHUD::StartEndScreen()
{
	co_await engine::Seconds(GameModeBase::SecondsBeforeFinalResultScreen);
	ShowFinalResult();
	co_await engine::Seconds(SECONDS_OF_FINAL_RESULT);
	ShowMVP();
	co_await engine::Seconds(SECONDS_BEFORE_LEADERBOARD);
	PfPlayerData::GetLeaderboardAround();
	co_await engine::Seconds(SECONDS_BEFORE_LAST_SCREEN);
	ShowFinalStats();
}

void StatsHUD::ShowFinalResult()
{
	UiManager::Hide(Names::StatsInfo);
	ChangeHeight(m_MidArea, 1000.0f, 227.0f);
	ChangeHeight(m_TotalHeister, 317.9f, 112.0f);
	ChangeHeight(m_TotalCop, 317.9f, 112.0f);
	UiManager::Show(Names::FinalResult);
	SetUpMatchEndScreen();
	PlayRoundEndChatter(true);
}

void StatsHUD::SetUpMatchEndScreen()
{
	const bool isWon = IsWinner();
	const std::vector<AchievementType> list = MatchStatsHolderClient::AchievementList();
	AchievementType shown = AchievementType::None;
	if (!list.empty() && list.front() != AchievementType::None)
	{
		shown = list[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(list.size())))];
	}
	m_FinalResultBanner->Show(isWon, engine::ToUpper(HUDTexts::Get(isWon ? "HUD_VICTORY" : "HUD_DEFEATED")),
	                          DescribeAchievement(isWon, shown));
}

void StatsHUD::ShowMVP()
{
	for (const char* name : {Names::FirstRoundEnd, Names::SecondRoundEnd, Names::Background, Names::FinalResult})
	{
		UiManager::Hide(name);
	}
	if (m_MapBackground)
	{
		SetBackgroundColor(*m_MapBackground, MatchStatsHolderClient::DidThisClientWinTotal());
	}
	UiManager::Show(Names::MostValuablePlayer);
}

void StatsHUD::ShowFinalStats()
{
	for (const char* name : {Names::RoundEndPose, Names::FirstRoundEnd, Names::MostValuablePlayer})
	{
		UiManager::Hide(name);
	}
	UiManager::Show(Names::Background);
	UiManager::Show(Names::EndScreen);
	// After two rounds, an earlier screen has already announced the result with a fanfare.
	StartTask(m_FinalResult->ShowFinalFX(MatchStatsHolderClient::DidThisClientWinTotal(), IsWithoutSecondRound()));
	m_EndScreen->StartNextGame();
	m_RankProgress->ShowProgress();
}

void StatsHUD::SetBackgroundColor(engine::RawImage& outImage, bool inIsWon)
{
	outImage.SetColor(inIsWon ? engine::Color{0.6f, 0.6f, 0.8f, 1.0f} : engine::Color{0.8f, 0.6f, 0.6f, 1.0f});
}

void StatsHUD::PlayRoundEndChatter(bool inIsFinal)
{
	if (m_ClientGameStatsHolders.size() < 2)
	{
		return;
	}
	ChatterType line = inIsFinal ? ChatterType::LooseMatch : ChatterType::LooseRound;
	if (inIsFinal ? MatchStatsHolderClient::DidThisClientWinTotal() : MatchStatsHolderClient::DidThisClientWinRound())
	{
		const bool isPerfect = MatchStatsHolderClient::DidThisClientWinRoundPerfect(m_ClientGameStatsHolders[0],
		                                                                            m_ClientGameStatsHolders[1]);
		line = inIsFinal ? ChatterType::WinMatch : isPerfect ? ChatterType::Perfect : ChatterType::WinRound;
	}
	Say(line);
}
