#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <vector>

class CloakingDevice;
class HumanAudioHolder;
class MuzzleFlash;
class MuzzleFlashWithPreWarm;
class ObjectStatus;
class OutlineMesh;
class PlasmaBolt;
class SimpleObjectEmitter;

// Preview of impacts: fires ahead repeatedly, as a weapon does, but without one.
class ImpactPreview final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleDisabled() override;

private:
	engine::Task Shoot();
	void ShowShot();
	void Launch();

	float m_Interval = 0.3f;
	float m_Spread = 0.25f; // metres around the aim
	int m_Count = 1000;
	engine::Template m_Bullet; // slow, visible bullet; if not set, only impacts
	bool m_IsCut = false;      // decals that wrap around edges, not bullet holes
	// `Default`: the material of the surface ahead. Otherwise, shows an impact on this material at its own position.
	SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
};

// Preview of effects that only a match triggers.
class EffectPreview final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

private:
	engine::Task Switch();
	engine::Task Fire();
	engine::Task Shout();

	std::vector<engine::Ref<MuzzleFlash>> m_Muzzles;
	engine::Ref<MuzzleFlashWithPreWarm> m_Charging;
	engine::Ref<SimpleObjectEmitter> m_Shells;
	engine::Ref<ObjectStatus> m_Victim; // is killed
	engine::Ref<PlasmaBolt> m_Plasma;
	engine::Ref<CloakingDevice> m_Cloak; // is switched off
	engine::Ref<OutlineMesh> m_Glow;
	engine::Ref<HumanAudioHolder> m_Voice; // plays a sound of each of its categories
	float m_After = 0.2f;
	bool m_HasCheapShadows = false;
};
