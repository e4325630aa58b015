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
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/Json.h"
#include "game/core/data/JsonRecord.h"
#include "game/menus/startup/GameController.h"
#include "service/Backend.h"
#include "service/Dispatcher.h"
#include "service/Secrets.h"
#include "service/functions/Progress.h"

#include <filesystem>

namespace
{

// Answers in the next frame.
class InnerBackend final : public BackendService
{
public:
	InnerBackend()
	{
		const std::string folder = engine::Storage::Folder() + "/sample-backend";
		std::filesystem::remove_all(folder);
		std::filesystem::create_directories(folder);
		service::Secrets::SetUp();
		m_Backend = std::make_unique<service::Backend>(engine::Resources::DataFolder(), folder, service::ServerKeys());
		SetTitleId(std::string(PlayFabTitleIds::Ostrane));
	}

	const std::string& Address() const override { return m_Address; }
	service::Backend& Service() { return *m_Backend; }

	void Deliver()
	{
		for (const std::function<void()>& answer : std::exchange(m_Waiting, {}))
		{
			answer();
		}
	}

private:
	void Send(const std::string& inOperation, Order, const std::string& inBody, OnAnswer inOnAnswer,
	          OnError inOnError) override
	{
		const std::string path = "/v1/" + TitleId() + "/call/" + inOperation;
		const service::HttpAnswer answer =
		    service::Answer(*m_Backend, {"POST", path, inBody, [this](const char* inName) -> std::string_view {
			                                 return inName == std::string_view("X-Authentication-Client")
			                                            ? std::string_view(SessionTicket())
			                                            : "";
		                                 }});
		m_Backend->Data.EndTurn();
		const std::string text = answer.Body != nullptr ? *answer.Body : "{}";
		m_Waiting.push_back([isFine = answer.Status == 200, text, inOnAnswer, inOnError] {
			isFine ? inOnAnswer(Json::Parse(text).value()) : inOnError(JsonRecord::Parse<BackendError>(text));
		});
	}

	std::unique_ptr<service::Backend> m_Backend;
	std::vector<std::function<void()>> m_Waiting;
	std::string m_Address = "http://127.0.0.1:1"; // where nobody listens
};

class InnerBackendClock final : public engine::Component
{
public:
	void HandleUpdate() override
	{
		if (auto* backend = dynamic_cast<InnerBackend*>(&BackendService::Current()))
		{
			backend->Deliver();
		}
	}
};
const engine::Registration<InnerBackendClock> INNER_BACKEND_CLOCK("InnerBackendClock");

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

// As after a few days: some cards are enough for an upgrade, some items are still to be won.
void GiveGoods(service::Backend& outBackend)
{
	const service::World world = outBackend.Now();
	service::Account account(world, service::PlayerIdFromText(PfPlayerData::AccountInfo.PlayFabId));
	account.Earn(4350, 260);
	for (const char* character : {"Penrose", "OwenTrask"})
	{
		service::GiveCharacter(world, account, character);
	}
	const std::pair<const char*, int> cards[] = {{"AK74", 14},         {"G36", 6},        {"SPAS12", 4},
	                                             {"Kestrel77", 9},     {"Sentinel44", 8}, {"Beretta", 5},
	                                             {"FlashGrenade", 12}, {"FlakJacket", 7}, {"TripMine", 2}};
	for (const auto& [item, count] : cards)
	{
		account.AddCards(item, count);
	}
	// One character of the infamy track waits for him, and two rewards of the day.
	account.SetNumber("NumLockedPoints", 4);
	account.SetStatistic("DailyVictories", 2);
	account.Save();
	outBackend.Data.EndRequest(true);
	outBackend.Data.EndTurn();
}

} // namespace

bool SampleAccount::Load()
{
	auto made = std::make_unique<InnerBackend>();
	InnerBackend& backend = *made;
	BackendService::SetCurrent(std::move(made));
	engine::SceneObject& clock = engine::SceneObject::Create("InnerBackend");
	clock.SurviveSceneLoads();
	clock.AddComponent<InnerBackendClock>();

	PfAuthentication::LoginWithDeviceId(true);
	const bool isLoggedIn = RunUntil([] { return !PfPlayerData::AccountInfo.PlayFabId.empty(); });
	if (isLoggedIn)
	{
		RunUntil([frames = 10]() mutable { return --frames < 0; }); // his basic data
		GiveGoods(backend.Service());
		PfPlayerData::UpdateUserName("Anna");
		PfPlayerData::TutorialPerformed();
		engine::Scenes::Load("FirstLoading");
	}
	const bool isLoaded = isLoggedIn && RunUntil([] { return GameController::IsDataLoaded; });
	if (!isLoaded)
	{
		engine::Log::Error("The sample account could not be loaded");
	}
	PfPlayerData::AdvisorCompleted = true;
	return isLoaded;
}
