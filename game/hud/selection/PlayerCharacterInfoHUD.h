#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

namespace engine
{
class Label;
class RawImage;
} // namespace engine
class PreviewInfoHUD;

// Details of the build that the player is looking at: skills, stats, items, and a model of the character. Must not be
// inside the panel, so that loading continues while the panel is hidden.
class PlayerCharacterInfoHUD final : public engine::Component
{
public:
	PlayerCharacterInfoHUD();

	bool IsEmpty() const { return m_IsEmpty; }
	void SetIsEmpty(bool inIsEmpty) { m_IsEmpty = inIsEmpty; }

	void SetPlayer(const ClassBuild& inBuild);
	void Reset() { m_IsEmpty = true; }
	engine::Task LoadImages(ClassBuild inBuild);

	engine::Label* CharacterNameText() const { return m_CharacterNameText.Get(); }

	void HandleEnabled() override { Reset(); }
	void HandleDisabled() override { Reset(); }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	static int GetDps(const ClassBuild& inBuild);

private:
	void SetActiveSkillText(const ClassBuild& inBuild);
	void SetStatsTexts(const ClassBuild& inBuild);
	void SetLevelTexts(const ClassBuild& inBuild);

	engine::Ref<engine::Label> m_CharacterNameText;
	engine::Ref<engine::Label> m_CharacterFunctionText;
	engine::Ref<engine::RawImage> m_ActiveSkillImage;
	engine::Ref<engine::Label> m_ActiveSkillDescText;
	engine::Ref<engine::RawImage> m_PassiveSkillImage;
	engine::Ref<engine::Label> m_PassiveSkillText;
	engine::Ref<engine::Label> m_HealthText;
	engine::Ref<engine::Label> m_ArmorText;
	engine::Ref<engine::Label> m_RPMText; // damage per second
	engine::Ref<engine::Label> m_TotalPowerText;
	engine::Ref<engine::RawImage> m_PrimaryImage;
	engine::Ref<engine::RawImage> m_MaskImage;
	engine::Ref<engine::RawImage> m_SecondaryImage;
	engine::Ref<engine::RawImage> m_ArmorImage;
	engine::Ref<engine::RawImage> m_ThrowableImage;
	engine::Ref<engine::RawImage> m_AbilityImage;
	engine::Ref<engine::Label> m_PrimaryLevel;
	engine::Ref<engine::Label> m_SecondaryLevel;
	engine::Ref<engine::Label> m_ArmorLevel;
	engine::Ref<engine::Label> m_ThrowableLevel;
	engine::Ref<engine::Label> m_AbilityLevel;
	engine::Ref<engine::SceneObject> m_CharactersRoot;

	std::shared_ptr<PreviewInfoHUD> m_PreviewInfoHUD;
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
	std::vector<engine::TaskHandle> m_ImageTasks;
	bool m_IsEmpty = true;
};
