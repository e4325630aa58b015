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

// The player looks through the four builds of his side and takes one, while small cards show what his side-mates take.
// Then a second screen shows all of them together; from there he may come back and choose again until the time is up.
class CharacterSelectionHUD final : public CharacterSelectionHUDBase
{
public:
	void CHSChosenBuildReceived(const ChosenBuildToken& inToken) override;
	void CHSShowSelectionReceived(MultiplayerDefs::Side inSide,
	                              const std::vector<PlayerDefs::PlayerCharacter>& inCharacters) override;

	// A card of the row: 0 to 3.
	void OnBuildButtonClicked(int inIndex);
	void OnSelectButtonClicked() { CharactersChosen(m_ActualBuild); }
	void OnReselectButtonClicked();

	void SetActiveButtonFrames(int inIndex);
	void SelectBuildByIndex(int inIndex);
	// The one that he looks at.
	int ActualBuild() const { return m_ActualBuild; }
	const std::vector<ClassBuild>& ClassBuilds() const { return m_ClassBuilds; }
	// The cards are filled, and he can choose.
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
	std::vector<PlayerDefs::PlayerCharacter> m_PlayerCharacters; // that the server offers
	std::vector<ClassBuild> m_ClassBuilds;                       // the heisters' first
	bool m_IsReady = false;
};

// The player's own build beside those of his side-mates, once he has chosen.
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

// On the camera that shows the character: gives it the part of the picture that the screen leaves free.
class CharacterSelectionCameraHUD final : public engine::Component
{
public:
	void HandleCreated() override;
};
