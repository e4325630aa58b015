#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

namespace engine
{
class Label;
class RawImage;
} // namespace engine

// All about the build that the player looks at, on the earlier screen.
class PlayerSelectionHUD final : public engine::Component
{
public:
	PlayerSelectionHUD() : m_RequestHolders(7) {}

	bool IsEmpty() const { return m_IsEmpty; }
	void SetIsEmpty(bool inIsEmpty) { m_IsEmpty = inIsEmpty; }

	void SetPlayer(const ClassBuild& inBuild);
	void Reset() { m_IsEmpty = true; }
	engine::Task LoadImages(ClassBuild inBuild);
	engine::Task LoadCharacter(ClassBuild inBuild);
	static int GetDps(const ClassBuild& inBuild);

	void HandleEnabled() override { Reset(); }
	void HandleDisabled() override { Reset(); }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_CopIcon;
	engine::Ref<engine::SceneObject> m_HeisterIcon;
	engine::Ref<engine::RawImage> m_CharacterImage;
	engine::Ref<engine::RawImage> m_PrimaryImage;
	engine::Ref<engine::RawImage> m_MaskImage;
	engine::Ref<engine::RawImage> m_SecondaryImage;
	engine::Ref<engine::RawImage> m_ArmorImage;
	engine::Ref<engine::RawImage> m_ThrowableImage;
	engine::Ref<engine::RawImage> m_AbilitImage;
	engine::Ref<engine::Label> m_CharacterText;
	engine::Ref<engine::Label> m_HealthText;
	engine::Ref<engine::Label> m_ArmorText;
	engine::Ref<engine::Label> m_RPMText; // damage a second
	engine::Ref<engine::Label> m_CharacterLevel;
	engine::Ref<engine::Label> m_PrimaryLevel;
	engine::Ref<engine::Label> m_SecondaryLevel;
	engine::Ref<engine::Label> m_ArmorLevel;
	engine::Ref<engine::Label> m_ThrowableLevel;
	engine::Ref<engine::Label> m_AbilitLevel;
	engine::Ref<engine::SceneObject> m_CharactersRoot;

	bool m_IsFirstLoad = true;
	engine::TaskHandle m_Loading; // two at once would mix their characters
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
	bool m_IsEmpty = true;
};
