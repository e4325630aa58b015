#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
class Light;
class Material;
class Texture;
} // namespace engine

namespace DestructionDefs
{
enum class DamageType : int;
}

class ObjectStatus;
struct HitInfo;

// Makes whatever it stands on invisible, and visible again. While it is hidden it shimmers now and then, and whenever
// it is hurt. Switched on, it hides at once.
class CloakingDevice final : public engine::Component
{
public:
	enum class State
	{
		Off,
		On,
		GoingOff,
		GoingOn
	};

	engine::Event<State> OnStateChanged;

	// Another one that it does everything with; to be set before it starts.
	engine::Ref<engine::SceneObject> RootTransform;

	// Both fade, from wherever it is.
	void TurnOn() { Turn(State::GoingOn, State::On, 0.0f, m_CloakingOn); }
	void TurnOff() { Turn(State::GoingOff, State::Off, 1.0f, m_CloakingOff); }
	State GetState() const { return m_ActualState; }
	static bool IsVisible(float inVisibility) { return inVisibility > 0.5f; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	struct MaterialHolder
	{
		std::shared_ptr<engine::Material> m_Material;
		float m_OriginalAlpha = 1.0f;
	};
	struct LightHolder
	{
		engine::Ref<engine::Light> m_Light;
		float m_OriginalIntensity = 1.0f;
	};

	bool Knows(const std::shared_ptr<engine::Material>& inMaterial) const;
	void CollectMaterials();
	void PrepareMaterials();
	// Also what was put on meanwhile.
	void CoverEverything();
	void RegisterWithRoot();
	void HandleRootState(State inState);
	void SetState(State inState);
	void Turn(State inFirst, State inFinal, float inVisibility, const std::shared_ptr<engine::AudioClip>& inSound);
	engine::Task VisibilityTo(float inVisibility, State inFinal, int inTaskID);
	void SetObjectsVisibilityTo(float inVisibility);
	void SetFlashCloakVisibility(float inVisibility);
	engine::Task RandomFlash(int inTaskID);
	engine::Task QuickFlash(int inTaskID);
	void HandleDamage(float, float, float, DestructionDefs::DamageType, const HitInfo*, bool);

	std::shared_ptr<engine::Material> m_CloakingMaterial; // the shimmer, over everything
	float m_Duration = 1.0f;
	std::shared_ptr<engine::AudioClip> m_CloakingOn;
	std::shared_ptr<engine::AudioClip> m_CloakingOff;
	engine::Ref<engine::AudioSource> m_AudioSource;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	int m_RenderQueueVisible = 0; // 0: the first material's
	int m_RenderQueueCloaked = 0;

	std::vector<std::shared_ptr<engine::Material>> m_CloakMaterials; // bits of them can vanish
	std::vector<std::shared_ptr<engine::Material>> m_FlashMaterials;
	std::vector<MaterialHolder> m_OtherMaterials; // these fade
	std::vector<LightHolder> m_Lights;
	std::shared_ptr<engine::Texture> m_OriginalCutoffTexture;
	engine::Color m_OriginalCutoffColor;
	engine::Ref<CloakingDevice> m_RootCloakingDevice;
	bool m_IsInitialized = false;
	bool m_IsRegistered = false;

	State m_ActualState = State::Off;
	float m_ActualVisibilityValue = 1.0f;
	int m_ActualRenderQueue = 0;
	int m_TaskID = 0;
};
