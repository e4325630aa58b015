/*
 * Runs the character selection from the game mode's messages: it shows the screen, follows clicks
 * on the build buttons, and unloads its own scene after the countdown. The show message sets the
 * side and the characters, and everything after it reads them. A build click goes through
 * SelectBuildByIndex, which updates the caption and button colours and starts a task that fills
 * the details panel. The final choice takes its own path through CharactersChoosed, which sends
 * the request; the ready objects change only when a positive confirmation comes back.
 */
#include "unused/hud/selection/CharacterSelectionOldHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/selection/SelectionRound.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/builds/ClientInventory.h"
#include "unused/hud/selection/PlayerSelectionHUD.h"
#include "unused/hud/selection/TeamPlayerHUD.h"
#include "unused/menus/widgets/ButtonUtils.h"

using MultiplayerDefs::Side;

namespace
{

const engine::Registration<CharacterSelectionOldHUD>
    CHARACTER_SELECTION_OLD_HUD_REGISTRATION("CharacterSelectionOldHUD");

// Only the team background gets this alpha; the choose text and the coloured images use the player
// colour unchanged.
constexpr float OLD_BACKGROUND_ALPHA = 0.25f;

} // namespace

void CharacterSelectionOldHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RoundText", &CharacterSelectionOldHUD::m_RoundText);
	outType.Field("m_RoundTimerText", &CharacterSelectionOldHUD::m_RoundTimerText);
	outType.Field("m_TimeText", &CharacterSelectionOldHUD::m_TimeText);
	outType.Field("m_ChooseText", &CharacterSelectionOldHUD::m_ChooseText);
	outType.Field("m_CopIcon", &CharacterSelectionOldHUD::m_CopIcon);
	outType.Field("m_HeisterIcon", &CharacterSelectionOldHUD::m_HeisterIcon);
	outType.Field("m_LoadoutText", &CharacterSelectionOldHUD::m_LoadoutText);
	outType.Field("m_ReadyCharacterText", &CharacterSelectionOldHUD::m_ReadyCharacterText);
	outType.Field("m_TeamSelectionBG", &CharacterSelectionOldHUD::m_TeamSelectionBG);
	outType.Field("m_ObjectsToHideReady", &CharacterSelectionOldHUD::m_ObjectsToHideReady);
	outType.Field("m_ObjectsToShowReady", &CharacterSelectionOldHUD::m_ObjectsToShowReady);
	outType.Field("m_ReadyCop", &CharacterSelectionOldHUD::m_ReadyCop);
	outType.Field("m_ReadyHeister", &CharacterSelectionOldHUD::m_ReadyHeister);
	outType.Field("m_BuildButtons", &CharacterSelectionOldHUD::m_BuildButtons);
	outType.Field("m_ButtonNormalColor", &CharacterSelectionOldHUD::m_ButtonNormalColor);
	outType.Field("m_ButtonHighlightedColor", &CharacterSelectionOldHUD::m_ButtonHighlightedColor);
	outType.Field("m_ImagesToColor", &CharacterSelectionOldHUD::m_ImagesToColor);
	outType.Field("m_TeamPlayerHUDs", &CharacterSelectionOldHUD::m_TeamPlayerHUDs);
	outType.Field("m_PlayerSelectionHUD", &CharacterSelectionOldHUD::m_PlayerSelectionHUD);
	// HandleEnabled connects the build buttons but not the select button, whose handler is exposed
	// here by name instead.
	outType.Operation("OnSelectButtonClicked", &CharacterSelectionOldHUD::OnSelectButtonClicked);
}

void CharacterSelectionOldHUD::HandleEnabled()
{
	m_TeamCards.SetCards(m_TeamPlayerHUDs);
	BuildStats::SetText(m_RoundText, SelectionRound::GetRoundName());
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		Listen(mode->CHSConfirmationReceived, &CharacterSelectionOldHUD::CHSConfirmationReceived);
		Listen(mode->CHSShowSelectionReceived, &CharacterSelectionOldHUD::CHSShowSelectionReceived);
		Listen(mode->CHSChosenBuildReceived, &CharacterSelectionOldHUD::CHSChosenBuildReceived);
	}
	for (std::size_t i = 0; i < m_BuildButtons.size(); ++i)
	{
		// The index is captured by value, so each button keeps its own number after the loop has
		// moved on. HandleDisabled clears these handlers; without that, enabling again would add a
		// second one to every button.
		m_BuildButtons[i]->OnClicked.Add([this, i] { OnBuildButtonClicked(static_cast<int>(i)); });
	}
	// The list is checked for emptiness because front() needs at least one element. What gets
	// switched off is the parent of the first button's object.
	if (PfPlayerData::IsNewPlayer && !m_BuildButtons.empty())
	{
		m_BuildButtons.front()->Holder().Parent()->SetActive(false);
	}
}

void CharacterSelectionOldHUD::HandleDisabled()
{
	for (const engine::Ref<engine::Button>& button : m_BuildButtons)
	{
		if (button)
		{
			button->OnClicked.Clear();
		}
	}
}

void CharacterSelectionOldHUD::CHSShowSelectionReceived(Side inSide,
                                                        const std::vector<PlayerDefs::PlayerCharacter>& inCharacters)
{
	// The side has to be stored before the calls below: ShowPlayerSelection uses it to find the
	// build, and SetChooseTextAndImages to pick texts, icons and colour.
	m_Side = inSide;
	m_PlayerCharacters = inCharacters;
	// Called directly because m_ActualBuild starts at 0, so OnBuildButtonClicked(0) would take
	// build 0 as already selected and do nothing.
	SelectBuildByIndex(0);
	SetChooseTextAndImages();
	// Must follow SetChooseTextAndImages, which works out m_PlayerColor.
	SetColors();
	BuildStats::SetText(m_RoundTimerText, SelectionRound::GetTimerText());
	engine::UiManager::Show(ElementNamesHUD::SelectCharacter);
	// The callback hides the element at once, while the scene stays loaded until ClearImages has
	// waited its second.
	StartTask(SelectionRound::Countdown(m_TimeText, GameModeBase::SecondsOfCharacterSelection(), m_TaskID, [this] {
		engine::UiManager::Hide(ElementNamesHUD::SelectCharacter);
		StartTask(ClearImages());
	}));
}

void CharacterSelectionOldHUD::CHSChosenBuildReceived(const ChosenBuildToken& inToken)
{
	m_TeamCards.Show(*this, inToken);
}

void CharacterSelectionOldHUD::CHSConfirmationReceived(bool inResult)
{
	// A negative answer changes nothing, so the player can still choose.
	if (inResult)
	{
		SelectionRound::SetActive(m_ObjectsToHideReady, false);
		SelectionRound::SetActive(m_ObjectsToShowReady, true);
	}
}

engine::Task CharacterSelectionOldHUD::ClearImages()
{
	co_await engine::Seconds(1.0);
	engine::Scenes::Unload(Holder().Scene()->Name());
}

void CharacterSelectionOldHUD::OnBuildButtonClicked(int inIndex)
{
	if (inIndex != m_ActualBuild)
	{
		SelectBuildByIndex(inIndex);
	}
}

void CharacterSelectionOldHUD::SelectBuildByIndex(int inIndex)
{
	m_ActualBuild = inIndex;
	// The index counts from 0 but the caption from 1: index 2 is shown as loadout 3.
	BuildStats::SetText(m_LoadoutText,
	                    SelectionRound::Upper("Character_Selection_Loadout") + " " + std::to_string(inIndex + 1));
	Ui::ButtonUtils::ColorizeButtons(m_BuildButtons, inIndex, m_ButtonNormalColor, m_ButtonHighlightedColor);
	StartTask(ShowPlayerSelection(inIndex));
}

engine::Task CharacterSelectionOldHUD::ShowPlayerSelection(int inIndex)
{
	// The panel resets itself when it is enabled, which marks it as empty. Waiting until it is
	// active keeps that reset from coming after SetPlayer.
	while (!m_PlayerSelectionHUD->Holder().IsActive())
	{
		co_await engine::NextFrame();
	}
	// The builds are fetched once and kept for later clicks.
	if (m_ClassBuilds.empty())
	{
		ClientInventory::SetFakeBuilds(m_ClassBuilds);
	}
	// The position depends on both side and button; at() throws if it is outside the list.
	m_PlayerSelectionHUD->SetPlayer(m_ClassBuilds.at(SelectionRound::BuildIndex(m_Side, inIndex)));
}

void CharacterSelectionOldHUD::CharactersChoosed(int inIndex)
{
	// The cast turns a negative index into a huge number, so this one comparison rejects both ends
	// of the range. With two characters, index 2 stays silent, but the request below is still sent
	// with 2.
	if (static_cast<std::size_t>(inIndex) < m_PlayerCharacters.size() && !m_SelectionSoundLock)
	{
		m_SelectionSoundLock = true;
		SelectionRound::Speak(m_PlayerCharacters[static_cast<std::size_t>(inIndex)]);
	}
	SelectionRound::SendRequest(inIndex);
}

void CharacterSelectionOldHUD::SetChooseTextAndImages()
{
	// Any side other than SideBlue gets the heister texts, icons and colour.
	const bool isPolice = m_Side == Side::SideBlue;
	const std::string who = isPolice ? "Enforcer" : "Heister";
	BuildStats::SetText(m_ChooseText, SelectionRound::Upper("Character_Selection_Choose_" + who));
	BuildStats::SetText(m_ReadyCharacterText, SelectionRound::Upper("Character_Selection_Selected_" + who));
	m_PlayerColor = isPolice ? ColorDefs::CopBlue : ColorDefs::HeisterRed;
	SelectionRound::SetActive({m_CopIcon, m_ReadyCop}, isPolice);
	SelectionRound::SetActive({m_HeisterIcon, m_ReadyHeister}, !isPolice);
	if (m_ChooseText)
	{
		m_ChooseText->SetColor(m_PlayerColor);
	}
	if (m_TeamSelectionBG)
	{
		// Takes over red, green and blue only and replaces the alpha, so the background stays
		// translucent whatever alpha the side colour has.
		m_TeamSelectionBG->SetColor({m_PlayerColor.R, m_PlayerColor.G, m_PlayerColor.B, OLD_BACKGROUND_ALPHA});
	}
}

void CharacterSelectionOldHUD::SetColors()
{
	for (const engine::Ref<engine::Image>& image : m_ImagesToColor)
	{
		image->SetColor(m_PlayerColor);
	}
}
