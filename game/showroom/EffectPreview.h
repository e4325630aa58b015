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

// How long a view of a scene that is made to be looked at runs before its picture is taken.
class ScreenshotDelay final : public engine::Component
{
public:
	float Seconds() const { return m_Seconds; }
	void SetSeconds(float inSeconds) { m_Seconds = inSeconds; }

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Seconds = 0.1f;
};

// Shoots ahead again and again, as a gun does, but shows only what comes of it.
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
	engine::Template m_Bullet; // flies there, so slowly that one sees it; none: only its mark is shown
	bool m_IsCut = false;      // marks that go round edges, in place of holes
	// Above `Default`: here, whatever stands ahead.
	SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
};

// Switches what a match switches by itself.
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
	engine::Ref<ObjectStatus> m_Victim; // dies
	engine::Ref<PlasmaBolt> m_Plasma;
	engine::Ref<CloakingDevice> m_Cloak; // becomes visible
	engine::Ref<OutlineMesh> m_Glow;
	engine::Ref<HumanAudioHolder> m_Voice; // calls out all that it knows; in a match only the server's bots do
	float m_After = 0.2f;
	bool m_HasCheapShadows = false;
};
