#pragma once

#include "game/defs/characters/ClassBuild.h"
#include "game/hud/selection/CharacterSelectionHUDBase.h"

#include <array>

namespace engine
{
class Image;
struct Color;
} // namespace engine
class CharacterSelectionSecondScreenHUD;
class PlayerCharacterHUD;
class PlayerCharacterInfoHUD;
class TeamPlayerCharacterHUD;
class TeamPlayerInfoHUD;

// Character selection. The player looks through the four builds of their side and chooses one, while small cards show
// the choices of their teammates. Then a second screen shows all of them together. From there, the player can return
// and choose again until the time is up.
class CharacterSelectionHUD final : public CharacterSelectionHUDBase
{
public:
	void CHSChosenBuildReceived(const ChosenBuildToken& inToken) override;
	void CHSShowSelectionReceived(MultiplayerDefs::Side inSide,
	                              const std::vector<PlayerDefs::PlayerCharacter>& inCharacters) override;

	// inIndex is the card's position in the row, 0 to 3.
	void OnBuildButtonClicked(int inIndex);
	void OnSelectButtonClicked() { CharactersChosen(m_ActualBuild); }
	void OnReselectButtonClicked();

	void SetActiveButtonFrames(int inIndex);
	void SelectBuildByIndex(int inIndex);
	// The build that the player is looking at.
	int ActualBuild() const { return m_ActualBuild; }
	const std::vector<ClassBuild>& ClassBuilds() const { return m_ClassBuilds; }
	// Whether the cards are filled, so that the player can choose.
	bool IsReady() const { return m_IsReady; }

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void PrepareBuilds();
	engine::Task PrepareCharacters();
	engine::Task ShowPlayerSelection(int inIndex);
	void CharactersChosen(int inIndex);
	void ColorScreen();
	const ClassBuild* BuildAt(int inIndex) const;

	engine::Ref<engine::Image> m_TeamSelectionBG;
	std::vector<engine::Ref<engine::Image>> m_ImagesToColor;
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToHideReady;
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToShowReady;
	engine::Ref<PlayerCharacterInfoHUD> m_PlayerCharacterInfoHUD;
	std::vector<engine::Ref<PlayerCharacterHUD>> m_PlayerCharacterHUDs;
	std::vector<engine::Ref<TeamPlayerCharacterHUD>> m_TeamPlayerCharacterHUDs;
	engine::Ref<CharacterSelectionSecondScreenHUD> m_CharacterSelectionSecondScreenHUD;

	int m_ActualBuild = 0;
	MultiplayerDefs::Side m_Side{};
	std::vector<PlayerDefs::PlayerCharacter> m_PlayerCharacters; // offered by the server
	std::vector<ClassBuild> m_ClassBuilds;                       // heisters first
	bool m_IsReady = false;
};

// Second screen of the character selection: the player's own build beside those of their teammates.
class CharacterSelectionSecondScreenHUD final : public CharacterSelectionHUDBase
{
public:
	void CHSChosenBuildReceived(const ChosenBuildToken& inToken) override;
	void CHSShowSelectionReceived(MultiplayerDefs::Side inSide,
	                              const std::vector<PlayerDefs::PlayerCharacter>& inCharacters) override;
	void SetPlayer(const ClassBuild& inBuild);

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowChosenBuild(ClassBuild inBuild);

	engine::Ref<TeamPlayerInfoHUD> m_PlayerInfoHUD;
	std::vector<engine::Ref<TeamPlayerInfoHUD>> m_TeamPlayerInfoHUDs;
};

// Fits the viewport of the camera that shows the character into the free part of a wide screen.
class CharacterSelectionCameraHUD final : public engine::Component
{
public:
	void HandleCreated() override;
};
