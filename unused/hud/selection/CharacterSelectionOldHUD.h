/*
 * Declares the component behind the old selection screen. Messages from the game mode and clicks
 * on the buttons meet in a small shared state: the side, the current build index and the colour
 * derived from the side. The two methods that return a task run across frames and read members
 * when they resume, so that state must stay valid while they wait.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/ui/UiColor.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/hud/selection/TeamCards.h"

#include <vector>

namespace engine
{
class Button;
class Image;
class Label;
} // namespace engine

namespace MultiplayerDefs
{
enum class Side : int;
}
class PlayerSelectionHUD;
class TeamPlayerHUD;

// Old character selection: four numbered buttons with the same builds for all players. A scene has either this one or
// CharacterSelectionHUD; the server makes no difference.
class CharacterSelectionOldHUD final : public engine::Component
{
public:
	void CHSConfirmationReceived(bool inResult);
	void CHSShowSelectionReceived(MultiplayerDefs::Side inSide,
	                              const std::vector<PlayerDefs::PlayerCharacter>& inCharacters);
	void CHSChosenBuildReceived(const ChosenBuildToken& inToken);

	// Ignores a click on the build that is already selected, so its models aren't loaded again.
	void OnBuildButtonClicked(int inIndex);
	void OnSelectButtonClicked() { CharactersChoosed(m_ActualBuild); }
	// Selects without comparing with the current build, which the first selection relies on.
	void SelectBuildByIndex(int inIndex);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowPlayerSelection(int inIndex);
	void CharactersChoosed(int inIndex);
	void SetChooseTextAndImages();
	void SetColors();
	engine::Task ClearImages();

	engine::Ref<engine::Label> m_RoundText;
	engine::Ref<engine::Label> m_RoundTimerText;
	engine::Ref<engine::Label> m_TimeText;
	engine::Ref<engine::Label> m_ChooseText;
	engine::Ref<engine::SceneObject> m_CopIcon;
	engine::Ref<engine::SceneObject> m_HeisterIcon;
	engine::Ref<engine::Label> m_LoadoutText;
	engine::Ref<engine::Label> m_ReadyCharacterText;
	engine::Ref<engine::Image> m_TeamSelectionBG;
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToHideReady;
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToShowReady;
	engine::Ref<engine::SceneObject> m_ReadyCop;
	engine::Ref<engine::SceneObject> m_ReadyHeister;
	// The position in this list is the build index that a click passes on.
	std::vector<engine::Ref<engine::Button>> m_BuildButtons;
	engine::UiColor m_ButtonNormalColor;
	engine::UiColor m_ButtonHighlightedColor;
	std::vector<engine::Ref<engine::Image>> m_ImagesToColor;
	std::vector<engine::Ref<TeamPlayerHUD>> m_TeamPlayerHUDs;
	engine::Ref<PlayerSelectionHUD> m_PlayerSelectionHUD;

	int m_ActualBuild = 0;
	// Derived from m_Side in SetChooseTextAndImages; SetColors only reads it.
	engine::Color m_PlayerColor;
	MultiplayerDefs::Side m_Side{};
	std::shared_ptr<int> m_TaskID = std::make_shared<int>(0);
	// Indexed by the chosen build when the character speaks.
	std::vector<PlayerDefs::PlayerCharacter> m_PlayerCharacters;
	// Empty until ShowPlayerSelection first needs it.
	std::vector<ClassBuild> m_ClassBuilds;
	bool m_SelectionSoundLock = false; // the character has already spoken
	TeamCards m_TeamCards;
};
