#include "apps/scripted/SampleAccount.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/player/PlayFabDataLoader.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/backend/rules/CasualPrize.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/Json.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/startup/GameController.h"
#include "service/Backend.h"
#include "service/Dispatcher.h"
#include "service/Secrets.h"
#include "service/accounts/Names.h"
#include "service/functions/Progress.h"
#include "service/functions/Safes.h"

#include <arpa/inet.h>
#include <deque>
#include <filesystem>
#include <functional>
#include <sys/socket.h>
#include <unistd.h>

namespace
{

// In-process backend for tests and screenshots. Responses arrive in the next frame.
class InProcessBackend final : public BackendService
{
public:
	InProcessBackend()
	{
		std::filesystem::create_directories(m_Folder);
		service::Secrets::SetUp();
		m_Backend =
		    std::make_unique<service::Backend>(engine::Resources::DataFolder(), m_Folder, service::ServerKeys());
		SetTitleId(std::string(PlayFabTitleIds::Ostrane));
	}
	~InProcessBackend() override
	{
		m_Backend.reset();
		std::filesystem::remove_all(m_Folder);
	}

	const std::string& Address() const override { return m_Address; }
	void SetAddress(std::string inAddress) { m_Address = std::move(inAddress); }
	service::Backend& Service() { return *m_Backend; }

	void SetDelay(double inSeconds) { m_Delay = inSeconds; }

	void Deliver()
	{
		// A response may cause further requests.
		for (std::size_t count = m_Waiting.size(); count > 0 && m_Waiting.front().DueAt <= engine::Time::Now(); --count)
		{
			const std::function<void()> deliver = std::move(m_Waiting.front().Deliver);
			m_Waiting.pop_front();
			deliver();
		}
	}

private:
	void Send(const std::string& inOperation, RequestKind, const std::string& inBody, OnResponse inOnAnswer,
	          OnError inOnError) override
	{
		const std::string path = "/v1/" + TitleId() + "/call/" + inOperation;
		const service::HttpResponse response =
		    service::HandleRequest(*m_Backend, {"POST", path, inBody, [this](const char* inName) -> std::string_view {
			                                        return inName == std::string_view("X-Authentication-Client")
			                                                   ? std::string_view(SessionTicket())
			                                                   : "";
		                                        }});
		m_Backend->Data.CommitTransaction();
		const std::string text = response.Body != nullptr ? *response.Body : "{}";
		m_Waiting.push_back(
		    {engine::Time::Now() + m_Delay, [isFine = response.Status == 200, text, inOnAnswer, inOnError] {
			     isFine ? inOnAnswer(Json::Parse(text).value()) : inOnError(JsonRecord::Parse<BackendError>(text));
		     }});
	}

	struct Response
	{
		double DueAt;
		std::function<void()> Deliver;
	};

	// Several processes may use it at once.
	const std::string m_Folder = engine::Storage::Folder() + "/sample-backend-" + std::to_string(getpid());
	std::unique_ptr<service::Backend> m_Backend;
	std::deque<Response> m_Waiting;
	double m_Delay = 0.0;
	std::string m_Address = "http://127.0.0.1:1"; // no server listens there
};

class InnerBackendClock final : public engine::Component
{
public:
	void HandleUpdate() override
	{
		if (auto* backend = dynamic_cast<InProcessBackend*>(&BackendService::Current()))
		{
			backend->Deliver();
		}
	}
};
const engine::Registration<InnerBackendClock> INNER_BACKEND_CLOCK("InnerBackendClock");

// Other players in the sample account: friends, friend requests and leaderboard entries. Those with elite stars are on
// the leaderboard.
struct Acquaintance
{
	enum class Relation
	{
		Stranger,
		Friend,
		FriendOnline,
		AsksToBeFriend
	};

	const char* Name;
	int Icon;
	int Rank;
	int EliteStars;
	Relation Is;
};

constexpr Acquaintance PEOPLE[] = {
    {"Leo", 3, 17, 64, Acquaintance::Relation::FriendOnline},
    {"Mirela", 16, 7, 0, Acquaintance::Relation::FriendOnline},
    {"Old Tobias", 13, 12, 0, Acquaintance::Relation::FriendOnline},
    {"Kasimir_The_Quiet_One", 9, 15, 0, Acquaintance::Relation::Friend},
    {"Zoe", 17, 2, 0, Acquaintance::Relation::Friend},
    {"Fedora", 5, 17, 91, Acquaintance::Relation::Friend},
    {"Ivo", 11, 17, 58, Acquaintance::Relation::Stranger},
    {"Baldur", 22, 17, 33, Acquaintance::Relation::Stranger},
    {"Nadja", 19, 17, 12, Acquaintance::Relation::Stranger},
    {"Pim", 7, 4, 0, Acquaintance::Relation::AsksToBeFriend},
    {"Professor Quill", 10, 9, 0, Acquaintance::Relation::AsksToBeFriend},
};

void AddOtherPlayers(service::Backend& outBackend)
{
	using Relation = Acquaintance::Relation;
	const service::RequestContext context = outBackend.CreateContext();
	const service::PlayerId own = service::PlayerIdFromText(PfPlayerData::AccountInfo.PlayFabId);
	service::PlayerId id = 0;
	for (const Acquaintance& who : PEOPLE)
	{
		context.Data.ExecuteUpdate("INSERT INTO players (id, created, icon, cash, gold) VALUES (?,?,?,0,0)", ++id,
		                           context.Now, std::to_string(who.Icon));
		service::Account account(context, id);
		service::ChangeName(context, account, who.Name);
		account.SetStatistic("RankPoints", who.Rank);
		if (who.EliteStars > 0)
		{
			account.SetStatistic("ElitePoints", who.EliteStars);
			account.SetStatistic("EliteWins", who.EliteStars / 2 + 3);
		}
		account.Save();
		if (who.Is == Relation::AsksToBeFriend)
		{
			context.Data.ExecuteUpdate("INSERT INTO requests (player, sender, sent) VALUES (?,?,?)", own, id,
			                           context.Now);
		}
		else if (who.Is != Relation::Stranger)
		{
			context.Data.ExecuteUpdate("INSERT INTO friends (player, friend) VALUES (?,?)", own, id);
			context.Data.ExecuteUpdate("INSERT INTO friends (player, friend) VALUES (?,?)", id, own);
		}
		if (who.Is == Relation::FriendOnline)
		{
			outBackend.Online.Save(id, context.Now);
		}
	}
	outBackend.Data.EndRequest(true);
	outBackend.Data.CommitTransaction();
}

// Puts the localized texts in the cache, because this backend has no download server.
void BringTexts(const service::Backend& inBackend)
{
	const std::string& key = PfGameData::CdnLocalizationTextId;
	if (const service::Content::Text table = inBackend.GameContent.Table(key))
	{
		engine::Preferences::SetText(GlobalStrings::CdnLocTextIdKey, key);
		engine::Preferences::SetText(GlobalStrings::CdnCachedContentKey, *table);
	}
}

template <class Condition>
bool RunUntil(Condition inCondition)
{
	constexpr double LONGEST = 60.0;
	const double end = engine::Time::Now() + LONGEST;
	while (!inCondition() && engine::Time::Now() < end)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	return inCondition();
}

InProcessBackend& StartBackend()
{
	auto made = std::make_unique<InProcessBackend>();
	InProcessBackend& backend = *made;
	BackendService::SetCurrent(std::move(made));
	engine::SceneObject& clock = engine::SceneObject::Create("InnerBackend");
	clock.SurviveSceneLoads();
	clock.AddComponent<InnerBackendClock>();
	return backend;
}

bool LogIn()
{
	PfAuthentication::LoginWithDeviceId(true);
	return RunUntil([] { return !PfPlayerData::AccountInfo.PlayFabId.empty(); });
}

constexpr const char* MATCHES_PLAYED = R"({"Victories": 14, "Defeats": 9, "BestWinStreak": 4, "Kills": 87, "Deaths": 61,
	"CopsWin": 11, "HeisterWin": 17, "Headshots": 22, "Assistances": 35, "BestKillStreak": 5, "MatchesPlayedRanked": 19,
	"MatchesPlayedCasual": 4, "MatchesUnfinishedRanked": 1, "MatchesUnfinishedCasual": 0, "SecondsPlayed": 13140,
	"EarnedSafes": 12, "DrilledSafes": 26, "JammedSafes": 18, "BulletsHit": 1290, "BulletsMissed": 2760,
	"FastestWonRound": 131, "FastestDrill": 58, "FastestKill": 14, "GrenadesThrown": 41,
	"FavoriteWeaponHeister": {"5": 3, "15": 11, "17": 12, "6": 14}, "FavoriteWeaponEnforcer": {"5": 9, "7": 8, "12": 17, "22": 15},
	"FavoriteArmor": {"4": 9, "7": 5, "10": 4, "13": 13}, "FavoriteAbilityHeister": {"5": 14},
	"FavoriteAbilityEnforcer": {"2": 17}, "FavoriteCharacter": {"1": 3, "4": 11, "100": 8, "101": 9}})";

// Fills the account as after a few days: some matches played, some cards ready for an upgrade, some items still
// missing.
void GiveGoods(service::Backend& outBackend, const std::string& inItem)
{
	const service::RequestContext context = outBackend.CreateContext();
	service::Account account(context, service::PlayerIdFromText(PfPlayerData::AccountInfo.PlayFabId));
	account.Earn(4350, 260);
	for (const char* character : {"Penrose", "OwenTrask"})
	{
		service::GiveCharacter(context, account, character);
	}
	const std::pair<const char*, int> cards[] = {{"AK74", 14},         {"G36", 6},        {"SPAS12", 4},
	                                             {"Kestrel77", 9},     {"Sentinel44", 8}, {"Beretta", 5},
	                                             {"FlashGrenade", 12}, {"FlakJacket", 7}, {"TripMine", 2}};
	for (const auto& [item, count] : cards)
	{
		account.AddCards(item, count);
	}
	if (!inItem.empty())
	{
		account.AddCards(inItem, 1);
	}
	// One safe is opened, one is being drilled, one is waiting, and one slot is free.
	service::SafeSlots safes(context, account);
	for (const int kind : {1, 2, 3})
	{
		safes.Give(kind, 0);
	}
	safes.StartDrill(0);
	safes.FinishDrill();
	safes.StartDrill(1);
	safes.Store();
	account.SetStatistic("VictoriesGlobalCounter", 14);
	account.SetNumber("RankID", 4);
	account.SetNumber("RankMaxID", 7);
	account.SetNumber("RankPoints", 16);
	account.SetNumber("RankGames", 19);
	account.SetNumber("RankWins", 11);
	account.SetOwnValue(ProfileStatistics::PlayfabStatKey, MATCHES_PLAYED);
	// One character of the infamy track and two daily rewards are ready to be claimed.
	account.SetNumber("NumLockedPoints", 4);
	account.SetStatistic("DailyVictories", 2);
	account.Save();
	outBackend.Data.EndRequest(true);
	outBackend.Data.CommitTransaction();
}

} // namespace

bool SampleAccount::LoadTitle()
{
	StartBackend();
	engine::SceneObject& loader = engine::SceneObject::Create("Loader");
	const bool isLoggedIn = LogIn();
	loader.AddComponent<PlayFabDataLoader>();
	const bool isLoaded = isLoggedIn && RunUntil([] { return PlayFabDataLoader::IsDataLoaded(); });
	loader.Destroy();
	BackendService::SetCurrent(nullptr);
	return isLoaded;
}

bool SampleAccount::Load(const std::string& inItem)
{
	InProcessBackend& backend = StartBackend();
	if (!inItem.empty() && backend.Service().GameContent.FindToken(inItem) == nullptr)
	{
		engine::Log::Error("There is no card of '{}'", inItem);
		return false;
	}
	const bool isLoggedIn = LogIn();
	if (isLoggedIn)
	{
		RunUntil([frames = 10]() mutable { return --frames < 0; }); // until the basic data is loaded
		GiveGoods(backend.Service(), inItem);
		AddOtherPlayers(backend.Service());
		PfPlayerData::UpdateUserName("Anna");
		PfPlayerData::TutorialPerformed();
		engine::Scenes::Load("FirstLoading");
	}
	const bool isLoaded = isLoggedIn && RunUntil([] { return GameController::IsDataLoaded; });
	if (!isLoaded)
	{
		engine::Log::Error("The sample account could not be loaded");
	}
	BringTexts(backend.Service());
	WritableAccount::Player.AdvisorCompleted = true;
	return isLoaded;
}

void SampleAccount::WinWeeklySafe()
{
	service::Backend& backend = dynamic_cast<InProcessBackend&>(BackendService::Current()).Service();
	const service::RequestContext context = backend.CreateContext(); // the account keeps a reference
	service::Account account(context, service::PlayerIdFromText(PfPlayerData::PlayerId));
	account.SetStatistic("WeekCasualVictories", CasualPrize::VICTORIES);
	account.Save();
	backend.Data.EndRequest(true);
	backend.Data.CommitTransaction();
}

void SampleAccount::LetSearchesWait()
{
	// A socket that never accepts: requests connect, but get no response.
	const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
	sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
	socklen_t size = sizeof(address);
	bind(socket, reinterpret_cast<sockaddr*>(&address), size);
	listen(socket, 8);
	getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
	if (auto* backend = dynamic_cast<InProcessBackend*>(&BackendService::Current()))
	{
		backend->SetAddress("http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)));
	}
}

void SampleAccount::DelayResponses(double inSeconds)
{
	if (auto* backend = dynamic_cast<InProcessBackend*>(&BackendService::Current()))
	{
		backend->SetDelay(inSeconds);
	}
}
