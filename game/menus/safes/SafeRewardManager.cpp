#include "game/menus/safes/SafeRewardManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/text/NumberText.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/safes/UiSafeRewardCard.h"
#include "game/menus/shell/BackToMenu.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shop/UiWealth.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

using engine::Scenes;
using engine::UiManager;

namespace
{

const engine::Registration<SafeRewardManager> SAFE_REWARD_MANAGER("SafeRewardManager");

constexpr const char* SHARED_SCENE = "Safes";
constexpr double SECONDS_BEFORE_LOADING = 0.5; // the menu's screen fades out meanwhile
constexpr double SECONDS_OF_BLAST = 0.7;       // no screen covers the explosion
constexpr float SECONDS_PER_CARD = 0.2f;
constexpr float TAP_SECONDS_PER_CARD = 0.3f; // earlier taps were meant for the drill
constexpr float MAX_FRAME_SECONDS = 0.1f;    // longest frame time that counts; slow frames show nothing

std::string GainText(int inAmount)
{
	return GlobalStrings::Plus + FormatNumber(inAmount, 0);
}

// Whether the player continues, by a tap beside all elements or by a key.
bool WantsToContinue()
{
	return Ui::Common::UiTools::IsNewTap(true) || UiManager::IsBackPressed() ||
	       engine::EventSystem::IsSubmitPressed() || Ui::Common::UiTools::IsSpacePressed();
}

// Sends the balances again, so that the displayed ones count up to them.
void PublishBalances()
{
	for (const auto& [message, currency] :
	     {std::pair{Messages::Cash, GlobalStrings::CashCode}, std::pair{Messages::Gold, GlobalStrings::GoldCode}})
	{
		if (const std::int64_t* balance = PfPlayerData::VirtualCurrency.Find(currency))
		{
			DataConnector::UpdateData<std::int64_t>(message, *balance);
		}
	}
}

} // namespace

void SafeRewardManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("TemplateCard", &SafeRewardManager::TemplateCard);
	outType.Field("Grid", &SafeRewardManager::Grid);
	outType.Field("YouGotPanel", &SafeRewardManager::YouGotPanel);
	outType.Field("NumCards", &SafeRewardManager::NumCards);
	outType.Field("CurrencyPanel", &SafeRewardManager::CurrencyPanel);
	outType.Field("CurrencyCanvas", &SafeRewardManager::CurrencyCanvas);
	outType.Field("Cash", &SafeRewardManager::Cash);
	outType.Field("Gold", &SafeRewardManager::Gold);
	outType.Field("GoldObject", &SafeRewardManager::GoldObject);
	outType.Field("GoOnHint", &SafeRewardManager::GoOnHint);
	outType.Field("MenuStage", &SafeRewardManager::MenuStage);
	outType.Operation("SceneLoaded", &SafeRewardManager::SceneLoaded);
}

void SafeRewardManager::HandleEnabled()
{
	using Self = SafeRewardManager;
	Messenger<int>::Listen(this, Messages::SetSafeReward, &Self::SetSafeReward);
	Messenger<>::Listen(this, Messages::StartSafeReward, &Self::StartSafeReward);
	Messenger<OpenedSafeData>::Listen(this, Messages::OpenSafeRewardReceived, &Self::ReceiveReward);
	Messenger<>::Listen(this, Messages::SafeRewardAnimationEnded, &Self::OnSafeRewardAnimEnded);
	Listen(PfPlayerData::OnRefused, &Self::HandleRefused);
	Listen(MainMenuManager::OnScreenOpened, &Self::HandleScreenOpened);
	Listen(Scenes::OnUnloaded, &Self::HandleSceneUnloaded);
	SetSafeReward(0);
}

void SafeRewardManager::Clean()
{
	m_Loading.Stop();
	m_Dealing.Stop();
	_isStarted = true;
	_isShowed = false;
	_isLoaded = false;
	m_IsRefused = false;
	_receivedCards.reset();
	UiWealth::SetPendingReward(0, 0);
	_touchDelay = 0.0f;
	for (engine::SceneObject* card : Grid->Children())
	{
		card->Destroy();
	}
}

// --- Opening ---

void SafeRewardManager::SetSafeReward(int inSafeId)
{
	Clean();
	m_SafeID = inSafeId;
	_safeScene = "safe_tarrowin_" + std::to_string(inSafeId);
}

void SafeRewardManager::ReceiveReward(OpenedSafeData inReward)
{
	if (m_StaleResponses > 0)
	{
		--m_StaleResponses;
		return;
	}
	UiWealth::SetPendingReward(inReward.NumCash, inReward.NumGold);
	_receivedCards = std::move(inReward);
}

void SafeRewardManager::StartSafeReward()
{
	YouGotPanel->SetActive(false);
	CurrencyPanel->SetActive(false);
	GoOnHint->SetActive(false);
	_isStarted = false;
	m_IsOpening = true;
	m_OwnScreen = "None";
	m_Loading.Stop();
	m_Loading = StartTask(LoadDelayed());
}

engine::Task SafeRewardManager::LoadDelayed()
{
	co_await engine::Seconds(SECONDS_BEFORE_LOADING);
	if (!m_IsRefused)
	{
		Scenes::Load(SHARED_SCENE, engine::SceneLoad::Additive);
		Scenes::Load(_safeScene, engine::SceneLoad::Additive);
		engine::Until areLoaded(
		    [scene = _safeScene] { return Scenes::IsLoaded(SHARED_SCENE) && Scenes::IsLoaded(scene); });
		co_await areLoaded;
		m_OldAciveScene = Scenes::Active().Name();
		Scenes::SetActive(SHARED_SCENE);
		MenuStage->SetActive(false);
		BackToMenu::m_SafeLevel = _safeScene;
		SceneLoaded();
	}
	if (m_IsRefused)
	{
		Leave();
	}
}

void SafeRewardManager::OnSafeRewardAnimEnded()
{
	// The player may already have left: the scenes are unloaded at the end of the frame.
	if (m_IsOpening)
	{
		m_Dealing = StartTask(DealAfterBlast());
	}
}

engine::Task SafeRewardManager::DealAfterBlast()
{
	co_await engine::Seconds(SECONDS_OF_BLAST);
	_isStarted = true;
	if (MainMenuManager* menu = MainMenuManager::Instance())
	{
		m_OwnScreen = "SafeReward";
		menu->StarScreen("SafeReward");
	}
}

void SafeRewardManager::HandleUpdate()
{
	if (!_receivedCards)
	{
		return;
	}
	if (!_isShowed)
	{
		if (_isLoaded && _isStarted)
		{
			ShowRewards();
		}
		return;
	}
	_touchDelay += std::min(engine::Time::Delta(), MAX_FRAME_SECONDS);
	const bool isDealt = _touchDelay >= static_cast<float>(_receivedCards->ReceivedCards.size()) * TAP_SECONDS_PER_CARD;
	GoOnHint->SetActive(isDealt);
	if (UiManager::AreClicksDisabled() || !isDealt || !WantsToContinue())
	{
		return;
	}
	MainMenuManager::PlayBackSound();
	Leave();
	PublishBalances();
}

void SafeRewardManager::ShowRewards()
{
	_isShowed = true;
	// This class handles the back key until the player leaves.
	MainMenuManager::EnableBackButton(false);
	YouGotPanel->SetActive(true);
	CurrencyPanel->SetActive(true);
	NumCards->SetText(
	    NewMenus::Utils::GetText(GlobalStrings::StrSafeRewardCardsNum, std::to_string(_receivedCards->NumCards)));
	Cash->SetText(GainText(_receivedCards->NumCash));
	Gold->SetText(GainText(_receivedCards->NumGold));
	GoldObject->SetActive(_receivedCards->NumGold > 0);
	ShowCards();
	CurrencyCanvas->SetAlpha(0.0f);
	engine::Tween::Number(0.0f, 1.0f, 0.2, [canvas = CurrencyCanvas](float inAlpha) { canvas->SetAlpha(inAlpha); })
	    .SetDelay(static_cast<float>(_receivedCards->ReceivedCards.size()) * SECONDS_PER_CARD)
	    .SetTarget(*CurrencyCanvas);
}

void SafeRewardManager::ShowCards()
{
	for (const ::ReceivedCards& received : _receivedCards->ReceivedCards)
	{
		// The card is new if all its tokens came from this safe.
		const InventoryItem* owned = PfPlayerData::TokensInventory.Find(received.ItemId);
		const bool isNew = owned == nullptr || (owned->Level == 1 && owned->NumTokens <= received.Cards);
		engine::SceneObject* card = TemplateCard.Instantiate(Grid.Get());
		card->GetComponent<UiSafeRewardCard>()->LoadCard(received.ItemId, received.Cards, true, isNew);
	}
	// Scales the cards down if they are wider than the screen.
	engine::Layout::Rebuild(*Grid);
	const float room = engine::UiRect::Get(*Grid->Parent()).Size().X;
	const float needed = engine::UiRect::Get(*Grid).Size().X;
	Grid->SetLocalScale(engine::Vector3::One() * std::min(room / std::max(needed, 1.0f), 1.0f));
}

// --- Leaving ---

void SafeRewardManager::Leave()
{
	Close();
	UiManager::SendGameEvent("OpenMainMenu");
}

void SafeRewardManager::HandleScreenOpened(const std::string& inName)
{
	// The first event is that of this screen itself. Any later one means that the player goes elsewhere, for example
	// into a match.
	if (m_IsOpening && inName != std::exchange(m_OwnScreen, {}))
	{
		AbandonOpening();
	}
}

void SafeRewardManager::AbandonOpening()
{
	m_StaleResponses += _receivedCards || m_IsRefused ? 0 : 1;
	m_Loading.Stop();
	Close();
	PublishBalances();
}

void SafeRewardManager::Close()
{
	m_IsOpening = false;
	m_Dealing.Stop();
	MainMenuManager::EnableBackButton(true);
	_receivedCards.reset();
	UiWealth::SetPendingReward(0, 0);
	_isLoaded = false;
	if (!m_OldAciveScene.empty())
	{
		Scenes::SetActive(m_OldAciveScene);
		m_OldAciveScene.clear();
	}
	Scenes::Unload(SHARED_SCENE);
	Scenes::Unload(_safeScene);
}

void SafeRewardManager::HandleSceneUnloaded(const std::string& inName)
{
	if (inName == SHARED_SCENE && MenuStage)
	{
		MenuStage->SetActive(true);
	}
}

// The code that called the backend shows the error. The refusal may arrive before the scenes are loaded.
void SafeRewardManager::HandleRefused()
{
	if (m_StaleResponses > 0)
	{
		--m_StaleResponses;
	}
	else if (!_receivedCards)
	{
		m_IsRefused = true;
		if (_isLoaded)
		{
			Leave();
		}
	}
}
