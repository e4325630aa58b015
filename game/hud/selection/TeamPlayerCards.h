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

// What all cards of side-mates know of whom they show.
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

	engine::Ref<engine::SceneObject> m_Root; // what is seen of the card

private:
	bool m_IsEmpty = true;
	std::string m_PlayFabID;
};

// The small card beside the player's own choice: a picture in a frame, which turns gold when the side-mate is ready.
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
};

// The large card after the choice, for the player himself as well: figures, skills and, once he is ready, the
// character.
class TeamPlayerInfoHUD final : public TeamPlayerCard
{
public:
	TeamPlayerInfoHUD();

	void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId, bool inIsReady,
	                   const ClassBuild& inBuild) override;
	void Reset() override;
	void HandleReady(bool inIsReady);
	engine::Task LoadImages(ClassBuild inBuild);
	// The local player's own card: the side-mates' bodies wait for his.
	void SetIsPlayer();

	void HandleCreated() override { Reset(); }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowCharacter(const ClassBuild& inBuild);

	engine::Ref<engine::SceneObject> m_LoadingIcon; // he has not chosen yet
	engine::Ref<engine::RawImage> m_UserPortrait;
	engine::Ref<engine::RawImage> m_PrimaryImage;
	engine::Ref<engine::RawImage> m_AbilityImage;
	engine::Ref<engine::RawImage> m_PassiveAbilitImage;
	engine::Ref<engine::Label> m_NameText;
	engine::Ref<engine::Label> m_CharacterText;
	engine::Ref<engine::Label> m_TotalPowerText;
	engine::Ref<engine::Label> m_HealthText;
	engine::Ref<engine::Label> m_ArmorText;
	engine::Ref<engine::Label> m_RPMText; // damage a second
	engine::Ref<engine::SceneObject> m_CharactersRoot;

	std::shared_ptr<PreviewInfoHUD> m_PreviewInfoHUD;
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
};

// The card of the earlier screen: all things of the build with their levels.
class TeamPlayerHUD final : public TeamPlayerCard
{
public:
	TeamPlayerHUD() : m_RequestHolders(7) {}

	void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId, bool inIsReady,
	                   const ClassBuild& inBuild) override;
	void Reset() override;
	void HandleReady(bool inIsReady, bool inIsPolice);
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
	engine::Ref<engine::Label> m_RPMText; // damage a second
	engine::Ref<engine::Label> m_PrimaryLevel;
	engine::Ref<engine::Label> m_SecondaryLevel;
	engine::Ref<engine::Label> m_ArmorLevel;
	engine::Ref<engine::Label> m_ThrowableLevel;
	engine::Ref<engine::Label> m_AbilitLevel;

	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
};
