/*
 * Declares the panel that shows one build in detail. It keeps a flag for whether a build has been
 * set, a handle to the character task in progress and the holders of its icon requests. Enabling
 * and disabling both clear the build flag, so SetPlayer has to come after the panel is enabled.
 */
#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

namespace engine
{
class Label;
class RawImage;
} // namespace engine

// Details of the build that the player is looking at, for CharacterSelectionOldHUD.
class PlayerSelectionHUD final : public engine::Component
{
public:
	// One holder for each of the seven images that LoadImages fills.
	PlayerSelectionHUD() : m_RequestHolders(7) {}

	bool IsEmpty() const { return m_IsEmpty; }
	void SetIsEmpty(bool inIsEmpty) { m_IsEmpty = inIsEmpty; }

	void SetPlayer(const ClassBuild& inBuild);
	// Changes only the flag; texts, icons and models stay as they were until the next SetPlayer.
	void Reset() { m_IsEmpty = true; }
	engine::Task LoadImages(ClassBuild inBuild);
	// Can suspend many times, so it owns a copy of the build.
	engine::Task LoadCharacter(ClassBuild inBuild);
	static int GetDps(const ClassBuild& inBuild); // unused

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
	engine::Ref<engine::Label> m_RPMText; // damage per second
	engine::Ref<engine::Label> m_CharacterLevel;
	engine::Ref<engine::Label> m_PrimaryLevel;
	engine::Ref<engine::Label> m_SecondaryLevel;
	engine::Ref<engine::Label> m_ArmorLevel;
	engine::Ref<engine::Label> m_ThrowableLevel;
	engine::Ref<engine::Label> m_AbilitLevel;
	engine::Ref<engine::SceneObject> m_CharactersRoot;

	// Passed on to each item load, and cleared after the first character that was loaded to the
	// end.
	bool m_IsFirstLoad = true;
	engine::TaskHandle m_Loading; // parallel loading would mix up the characters
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
	bool m_IsEmpty = true;
};
