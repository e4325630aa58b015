/*
 * Shows one lobby player as a card with icon, name and league. `Initialize` fills the card from
 * the player's network state: a searching place gets the rotator and no icon, a taken one gets the
 * player's icon, and any other state hides the card. The icon loads in a task of its own, which
 * `UpdateSprite` stops as soon as a different icon is wanted.
 */
#include "game/menus/lobby/LobbyGUIItem.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiElement.h"
#include "game/core/text/RichText.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuTexts.h"
#include "game/net/schema/LobbyStates.h"

#include <cstdio>

namespace
{

const engine::Registration<LobbyGUIItem> LOBBY_GUI_ITEM_REGISTRATION("LobbyGUIItem");

enum PlaceState
{
	SEARCHING = 0,
	TAKEN = 1
};

// Players above it also have a position on the leaderboard.
constexpr int LAST_ORDINARY_RANK = 16;

} // namespace

void LobbyGUIItem::Initialize(const BO_LobbyObject& inPlayer)
{
	const int state = inPlayer.State();
	const bool isKnown = state == SEARCHING || state == TAKEN;
	// Both 0 and -1 clear the picture in `UpdateSprite` and let `SetImage` tint the icon in the
	// side's colour.
	SetImage(state == TAKEN ? inPlayer.IconID()
	         : isKnown      ? 0
	                        : -1,
	         static_cast<MultiplayerDefs::Side>(inPlayer.Side()));
	m_Rotator->SetActive(state == SEARCHING);
	// Names are free text, and markup in them would otherwise be taken for formatting.
	m_PlayerName->SetText(RichText::Escape(inPlayer.Name().Text()));
	if (!isKnown)
	{
		HideCard();
		return;
	}
	SetLeague(inPlayer.RankID(), inPlayer.EliteRankPosition());
	if (m_UiElement->Holder().IsActive())
	{
		m_UiElement->Show();
	}
}

// Leaves the icon and `m_SpriteIndex` as they are, so a following player with the same icon needs
// no new load.
void LobbyGUIItem::ClearData()
{
	m_PlayerName->SetText({});
	m_PlayerLeague->SetText({});
	HideCard();
}

void LobbyGUIItem::HideCard()
{
	if (m_UiElement->Holder().IsActive())
	{
		m_UiElement->Hide(true);
	}
}

void LobbyGUIItem::SetLeague(int inRankId, int inEliteRankPosition)
{
	std::string league = NewMenus::Utils::StrGetRankName(inRankId);
	// Rank 17 at position 5 gets the rank's name followed by 5, while rank 16 gets the name alone.
	if (inRankId > LAST_ORDINARY_RANK)
	{
		league += " " + std::to_string(inEliteRankPosition);
	}
	m_PlayerLeague->SetText(std::move(league));
	m_PlayerLeague->SetColor(NewMenus::Utils::GetRankTextColor(inRankId));
}

void LobbyGUIItem::SetImage(int inIndex, MultiplayerDefs::Side inSide)
{
	UpdateSprite(inIndex);
	// An index of 0 or less has no picture. For a real icon the colour is set back to the default,
	// or the tint from an empty place would remain on it.
	const bool isEmpty = inIndex <= 0;
	m_PlayerIcon->SetColor(isEmpty && inSide == MultiplayerDefs::Side::SideBlue  ? BLUE_COLOR
	                       : isEmpty && inSide == MultiplayerDefs::Side::SideRed ? RED_COLOR
	                                                                             : engine::Color());
}

void LobbyGUIItem::UpdateSprite(int inIndex)
{
	// Repeated updates with the same icon end here, which neither restarts a running load nor
	// makes the picture flicker.
	if (inIndex == m_SpriteIndex)
	{
		return;
	}
	m_SpriteIndex = inIndex;
	++m_SpriteTaskID;
	// A late icon would show the card's previous player.
	m_SpriteTask.Stop();
	if (inIndex < 1)
	{
		// Removes the former player's picture at once, as no load follows that would replace it.
		m_PlayerIcon->SetSprite(nullptr);
		return;
	}
	LoadIcon();
}

void LobbyGUIItem::LoadIcon()
{
	if (m_SpriteIndex >= 1)
	{
		// The task is kept so that `UpdateSprite` can stop it when the index changes.
		m_SpriteTask = StartTask(SpriteLoader::LoadPlayerIconSprite(m_PlayerIcon, m_RequestHolder, m_SpriteIndex,
		                                                            AssetBundlePriority::PlayerFPV));
	}
}

engine::Task LobbyGUIItem::LoadSprite(int inIndex, int inTaskID)
{
	char path[64];
	std::snprintf(path, sizeof(path), "Gui/PlayerIcons/PlayerIcon_%03d", inIndex);
	co_await engine::NextFrame();
	if (inTaskID != m_SpriteTaskID)
	{
		co_return;
	}
	const std::shared_ptr<engine::Sprite> sprite = engine::Resources::Load<engine::Sprite>(path);
	if (sprite == nullptr)
	{
		engine::Log::Error("Failed to load Sprite: " + std::string(path));
	}
	m_PlayerIcon->SetSprite(sprite);
}

void LobbyGUIItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_PlayerName", &LobbyGUIItem::m_PlayerName);
	outType.Field("m_PlayerLeague", &LobbyGUIItem::m_PlayerLeague);
	outType.Field("m_PlayerIcon", &LobbyGUIItem::m_PlayerIcon);
	outType.Field("m_Rotator", &LobbyGUIItem::m_Rotator);
	outType.Field("m_UiElement", &LobbyGUIItem::m_UiElement);
}
