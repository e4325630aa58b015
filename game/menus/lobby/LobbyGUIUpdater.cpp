#include "game/menus/lobby/LobbyGUIUpdater.h"

#include "engine/core/Fields.h"
#include "engine/core/Unicode.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/LobbyGUIItem.h"
#include "game/net/schema/LobbyStates.h"

#include <cstdio>

using MultiplayerDefs::Side;

namespace
{

const engine::Registration<LobbyGUIUpdater> LOBBY_GUI_UPDATER_REGISTRATION("LobbyGUIUpdater");

// Banner colours for a local player on the police side.
constexpr engine::Color OWN_POLICE_BANNER{71.0f / 255.0f, 202.0f / 255.0f, 1.0f, 1.0f};
constexpr engine::Color OTHER_HEISTERS_BANNER{1.0f, 94.0f / 255.0f, 94.0f / 255.0f, 1.0f};

std::string FormatSeconds(float inSeconds)
{
	char text[32];
	std::snprintf(text, sizeof(text), "%02d", engine::RoundToInt(inSeconds));
	return NewMenus::Utils::GetText("Lobby_Seconds", text);
}

void SetActive(const engine::Ref<engine::Image>& inImage, bool inIsActive)
{
	if (inImage)
	{
		inImage->Holder().SetActive(inIsActive);
	}
}

Side SideOf(const BO_LobbyObject& inPlayer)
{
	return static_cast<Side>(inPlayer.Side());
}

// Decides which bots get a card: at most inVisibleBots, split between the sides.
class BotLimit
{
public:
	explicit BotLimit(int inVisibleBots) : m_Visible(inVisibleBots) {}

	bool HasCard(const BO_LobbyObject& inPlayer)
	{
		if (!inPlayer.IsBot())
		{
			return true;
		}
		if (m_Counted >= m_Visible)
		{
			return false;
		}
		// Counts even if its side already has its share.
		++m_Counted;
		const bool isBlue = SideOf(inPlayer) == Side::SideBlue;
		int& shown = isBlue ? m_ShownBlue : m_ShownRed;
		const bool isAdmitted = shown < m_Visible / 2 + (isBlue ? 0 : m_Visible % 2);
		shown += isAdmitted ? 1 : 0;
		return isAdmitted;
	}

private:
	int m_Visible;
	int m_Counted = 0;
	int m_ShownBlue = 0;
	int m_ShownRed = 0;
};

} // namespace

void LobbyGUIUpdater::HandleCreated()
{
	m_OwnBannerColor = m_ImageTeamHeisters->Color();
	m_OtherBannerColor = m_ImageTeamEnforcers->Color();
	ClearData();
	engine::UiManager::OnBackPressed.Add(this, &LobbyGUIUpdater::HandleBack);
}

void LobbyGUIUpdater::ClearData()
{
	for (const engine::Ref<LobbyGUIItem>& item : m_LobbyItems)
	{
		if (item)
		{
			item->ClearData();
		}
	}
	SetFlares(Side::NoSide);
	UpdateMapPicture("");
	m_ElapsedTimeText->Holder().Parent()->SetActive(false);
}

void LobbyGUIUpdater::ShowWaitForConnectionGUI()
{
	engine::UiManager::Hide("WaitingForPlayers", true);
	engine::UiManager::Show("LookForPlayers");
}

void LobbyGUIUpdater::ShowLobbyGUI()
{
	engine::UiManager::Hide("LookForPlayers", true);
	engine::UiManager::Show("WaitingForPlayers");
}

void LobbyGUIUpdater::ActivateEventSystem()
{
	if (m_EventSystem)
	{
		m_EventSystem->Holder().SetActive(false);
		m_EventSystem->Holder().SetActive(true);
	}
}

void LobbyGUIUpdater::UpdateElapsedTime(float inSeconds)
{
	m_ElapsedTimeText->SetText(FormatSeconds(inSeconds));
	// Hidden until then: party members who follow their leader have no search time.
	m_ElapsedTimeText->Holder().Parent()->SetActive(true);
}

void LobbyGUIUpdater::UpdateRemainingTime(float inSeconds)
{
	m_RemainingTimeText->SetText(FormatSeconds(inSeconds));
}

void LobbyGUIUpdater::UpdateLevelToLoad(const std::string& inLevel)
{
	if (!m_LevelToLoad)
	{
		return;
	}
	m_LevelToLoad->Holder().SetActive(!inLevel.empty());
	if (!inLevel.empty())
	{
		m_LevelToLoad->SetText("[" + engine::ToUpper(inLevel) + "]");
	}
}

void LobbyGUIUpdater::UpdateMapPicture(const std::string& inMap)
{
	if (!m_MapPicture || (inMap == m_Map && !inMap.empty()))
	{
		return;
	}
	m_Map = inMap;
	m_MapPicture->GetComponent<engine::UiElement>()->Hide(true);
	if (!inMap.empty())
	{
		StartTask(ShowMapPicture(inMap));
	}
}

engine::Task LobbyGUIUpdater::ShowMapPicture(std::string inMap)
{
	co_await SpriteLoader::LoadMapBGSprite(m_MapRequest, inMap);
	if (m_Map == inMap && m_MapRequest.Sprite() != nullptr)
	{
		m_MapPicture->SetSprite(m_MapRequest.Sprite());
		m_MapPicture->GetComponent<engine::UiElement>()->Show();
	}
}

void LobbyGUIUpdater::SetFlares(Side inLocalSide)
{
	const auto show = [](const engine::Ref<engine::SceneObject>& inFlares, bool inIsShown) {
		if (inFlares)
		{
			inFlares->SetActive(inIsShown);
		}
	};
	show(m_FlaresTeamHeisters, inLocalSide == Side::SideRed);
	show(m_FlaresTeamEnforcers, inLocalSide == Side::SideBlue);
}

void LobbyGUIUpdater::UpdateBanners(Side inLocalSide)
{
	if (!m_FlaresTeamHeisters)
	{
		return;
	}
	SetFlares(inLocalSide);
	SetActive(m_BGImageTeamHeisters, inLocalSide == Side::SideRed);
	SetActive(m_BGImageTeamEnforcers, inLocalSide == Side::SideBlue);
	SetActive(m_BGImageCommon, false);
	const bool isPolice = inLocalSide == Side::SideBlue;
	m_ImageTeamHeisters->SetColor(isPolice ? OWN_POLICE_BANNER : m_OwnBannerColor);
	m_ImageTeamEnforcers->SetColor(isPolice ? OTHER_HEISTERS_BANNER : m_OtherBannerColor);
}

void LobbyGUIUpdater::UpdateData(const Players& inPlayers, const std::string& inLocalPlayFabId, int inVisibleBots)
{
	Side localSide = Side::NoSide;
	for (const BO_LobbyObject& player : inPlayers)
	{
		localSide = player.PlayFabID().Text() == inLocalPlayFabId ? SideOf(player) : localSide;
	}
	if (localSide == Side::NoSide)
	{
		return;
	}
	UpdateBanners(localSide);
	std::size_t nextBlue = localSide == Side::SideBlue ? 0 : 1;
	std::size_t nextRed = localSide == Side::SideBlue ? 1 : 0;
	BotLimit bots(inVisibleBots);
	for (const BO_LobbyObject& player : inPlayers)
	{
		if (player.IconID() == 0 || SideOf(player) == Side::NoSide || !bots.HasCard(player))
		{
			continue;
		}
		std::size_t& next = SideOf(player) == Side::SideBlue ? nextBlue : nextRed;
		if (next < m_LobbyItems.size() && m_LobbyItems[next])
		{
			m_LobbyItems[next]->Initialize(player);
		}
		next += 2;
	}
	// Clear the cards of players who have left.
	for (std::size_t first : {nextBlue, nextRed})
	{
		for (std::size_t i = first; i < m_LobbyItems.size(); i += 2)
		{
			if (m_LobbyItems[i])
			{
				m_LobbyItems[i]->ClearData();
			}
		}
	}
}

void LobbyGUIUpdater::OnBackButton()
{
	OnLeave();
}

// The component still gets the back key while the screen is hidden.
void LobbyGUIUpdater::HandleBack()
{
	if (engine::UiManager::IsVisible("Lobby"))
	{
		OnBackButton();
	}
}

void LobbyGUIUpdater::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ElapsedTimeText", &LobbyGUIUpdater::m_ElapsedTimeText);
	outType.Field("m_RemainingTimeText", &LobbyGUIUpdater::m_RemainingTimeText);
	outType.Field("m_LevelToLoad", &LobbyGUIUpdater::m_LevelToLoad);
	outType.Field("m_LobbyItems", &LobbyGUIUpdater::m_LobbyItems);
	outType.Field("m_ImageTeamHeisters", &LobbyGUIUpdater::m_ImageTeamHeisters);
	outType.Field("m_ImageTeamEnforcers", &LobbyGUIUpdater::m_ImageTeamEnforcers);
	outType.Field("m_BGImageTeamHeisters", &LobbyGUIUpdater::m_BGImageTeamHeisters);
	outType.Field("m_BGImageTeamEnforcers", &LobbyGUIUpdater::m_BGImageTeamEnforcers);
	outType.Field("m_BGImageCommon", &LobbyGUIUpdater::m_BGImageCommon);
	outType.Field("m_MapPicture", &LobbyGUIUpdater::m_MapPicture);
	outType.Field("m_FlaresTeamHeisters", &LobbyGUIUpdater::m_FlaresTeamHeisters);
	outType.Field("m_FlaresTeamEnforcers", &LobbyGUIUpdater::m_FlaresTeamEnforcers);
	outType.Field("m_EventSystem", &LobbyGUIUpdater::m_EventSystem);
	outType.Operation("OnBackButton", &LobbyGUIUpdater::OnBackButton);
}
