#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/characters/appearance/ICloakingDevice.h"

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

// Makes an object invisible and visible again. While cloaked, it shimmers now and then and whenever it takes damage.
// Enabling the component cloaks the object immediately.
class CloakingDevice final : public engine::Component, public ICloakingDevice
{
public:
	engine::Event<State> OnStateChanged;

	// Object with another cloaking device that this one follows. Set it before this one starts.
	engine::Ref<engine::SceneObject> RootTransform;

	// TurnOn and TurnOff fade from the current visibility.
	void TurnOn() { Turn(State::GoingOn, State::On, 0.0f, m_CloakingOn); }
	void TurnOff() { Turn(State::GoingOff, State::Off, 1.0f, m_CloakingOff); }
	State GetState() const override { return m_ActualState; }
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
	// Collects and updates all materials, including those of objects attached since the last time.
	void UpdateMaterials();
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

	std::shared_ptr<engine::Material> m_CloakingMaterial; // shimmer, added to all renderers
	float m_Duration = 1.0f;
	std::shared_ptr<engine::AudioClip> m_CloakingOn;
	std::shared_ptr<engine::AudioClip> m_CloakingOff;
	engine::Ref<engine::AudioSource> m_AudioSource;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	int m_RenderQueueVisible = 0; // 0: taken from the first material
	int m_RenderQueueCloaked = 0;

	std::vector<std::shared_ptr<engine::Material>> m_CloakMaterials; // these dissolve (alpha cutoff)
	std::vector<std::shared_ptr<engine::Material>> m_FlashMaterials;
	std::vector<MaterialHolder> m_OtherMaterials; // these fade (alpha)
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
