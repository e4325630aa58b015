/*
 * Declares a team card that adds ready marks, item levels and a portrait to the common card. Its
 * callers work through the overridden SetTeamPlayer and Reset, and the card also resets itself
 * whenever it is enabled or disabled.
 */
#pragma once

#include "game/hud/selection/TeamPlayerCards.h"

// Card for CharacterSelectionOldHUD: all items of the build with their levels.
class TeamPlayerHUD final : public TeamPlayerCard
{
public:
	// Six holders for the items and one, the last, for the portrait.
	TeamPlayerHUD() : m_RequestHolders(7) {}

	void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId, bool inIsReady,
	                   const ClassBuild& inBuild) override;
	void Reset() override;
	// Only switches marks on; Reset is what switches them off.
	void HandleReady(bool inIsReady, bool inIsPolice);
	// Takes a copy of the build, since the task goes on after SetTeamPlayer has returned.
	engine::Task LoadImages(ClassBuild inBuild);

	void HandleEnabled() override { Reset(); }
	void HandleDisabled() override { Reset(); }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_ReadyBackground;
	engine::Ref<engine::SceneObject> m_ReadyFrame;
	engine::Ref<engine::SceneObject> m_ReadyCop;
	engine::Ref<engine::SceneObject> m_ReadyHeister;
	engine::Ref<engine::RawImage> m_UserPortrait;
	engine::Ref<engine::RawImage> m_PrimaryImage;
	engine::Ref<engine::RawImage> m_MaskImage;
	engine::Ref<engine::RawImage> m_SecondaryImage;
	engine::Ref<engine::RawImage> m_ArmorImage;
	engine::Ref<engine::RawImage> m_ThrowableImage;
	engine::Ref<engine::RawImage> m_AbilitImage;
	engine::Ref<engine::Label> m_NameText;
	engine::Ref<engine::Label> m_CharacterText;
	engine::Ref<engine::Label> m_HealthText;
	engine::Ref<engine::Label> m_ArmorText;
	engine::Ref<engine::Label> m_RPMText; // damage per second
	engine::Ref<engine::Label> m_PrimaryLevel;
	engine::Ref<engine::Label> m_SecondaryLevel;
	engine::Ref<engine::Label> m_ArmorLevel;
	engine::Ref<engine::Label> m_ThrowableLevel;
	engine::Ref<engine::Label> m_AbilitLevel;

	// Released in HandleDestroyed, not in Reset, so it keeps its size and indices between players.
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
};
