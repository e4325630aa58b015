#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/hud/selection/ITeamPlayerHUD.h"

namespace engine
{
class Image;
class Label;
class RawImage;
} // namespace engine
class PreviewInfoHUD;

// Common base of the cards for teammates.
class TeamPlayerCard : public engine::Component, public ITeamPlayerHUD
{
public:
	bool IsEmpty() const override { return m_IsEmpty; }
	void SetIsEmpty(bool inIsEmpty) override { m_IsEmpty = inIsEmpty; }
	const std::string& PlayFabID() const override { return m_PlayFabID; }
	void SetPlayFabID(std::string inPlayFabID) override { m_PlayFabID = std::move(inPlayFabID); }
	void Reset() override;

protected:
	void Take(const std::string& inPlayFabID);
	// Does nothing for nullptr.
	static void SetSeen(const engine::Ref<engine::SceneObject>& outObject, bool inIsSeen);

	engine::Ref<engine::SceneObject> m_Root; // visible part of the card

private:
	bool m_IsEmpty = true;
	std::string m_PlayFabID;
};

// Small card beside the player's own selection: an image in a frame, which turns gold when the teammate is ready.
class TeamPlayerCharacterHUD final : public TeamPlayerCard
{
public:
	void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId, bool inIsReady,
	                   const ClassBuild& inBuild) override;
	void HandleReady(bool inIsReady);
	engine::Task LoadImages(ClassBuild inBuild);

	void HandleCreated() override { Reset(); }
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::RawImage> m_CharacterImage;
	engine::Ref<engine::Image> m_FrameImage;
	SpriteLoader::RequestHolder m_RequestHolder;
	engine::TaskHandle m_ImageTask;
};

// Large card on the second screen, also for the local player: stats, skills and, when the player is ready, a model of
// the character.
class TeamPlayerInfoHUD final : public TeamPlayerCard
{
public:
	TeamPlayerInfoHUD();

	void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId, bool inIsReady,
	                   const ClassBuild& inBuild) override;
	void Reset() override;
	void HandleReady(bool inIsReady);
	engine::Task LoadImages(ClassBuild inBuild);
	// Call it for the card of the local player, whose model is loaded before those of the teammates.
	void SetIsPlayer();

	void HandleCreated() override { Reset(); }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowCharacter(const ClassBuild& inBuild);

	engine::Ref<engine::SceneObject> m_LoadingIcon; // shown until the player has chosen
	engine::Ref<engine::RawImage> m_UserPortrait;
	engine::Ref<engine::RawImage> m_PrimaryImage;
	engine::Ref<engine::RawImage> m_AbilityImage;
	engine::Ref<engine::RawImage> m_PassiveAbilitImage;
	engine::Ref<engine::Label> m_NameText;
	engine::Ref<engine::Label> m_CharacterText;
	engine::Ref<engine::Label> m_TotalPowerText;
	engine::Ref<engine::Label> m_HealthText;
	engine::Ref<engine::Label> m_ArmorText;
	engine::Ref<engine::Label> m_RPMText; // damage per second
	engine::Ref<engine::SceneObject> m_CharactersRoot;

	std::shared_ptr<PreviewInfoHUD> m_PreviewInfoHUD;
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
	std::vector<engine::TaskHandle> m_ImageTasks;
};
