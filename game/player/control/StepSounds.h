#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <limits>
#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
class CharacterController;
class ParticleSystem;
template <class Record>
class RecordDescription;
} // namespace engine

namespace Fetchwell::AssetLoading::AssetLoaders
{
class AssetLoader_3pvModel;
}

// Footsteps: plays sounds that suit the surface, and raises a little dust. Disabled on servers.
class StepSoundsControllerBase : public engine::Component
{
public:
	struct SoundHolder
	{
		SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
		std::vector<std::shared_ptr<engine::AudioClip>> m_AudioClips;

		static void Describe(engine::RecordDescription<SoundHolder>& outRecord);
	};

	// In water, footsteps by distance are silent. Nothing sets it yet.
	bool IsInsideWater() const { return m_IsInsideWater; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	void SetIsInsideWater(bool inValue) { m_IsInsideWater = inValue; }

protected:
	void PlayRandomSound(float inVolume, float inPitch);
	void PlayStepParticle(float inIntensity);

	std::vector<SoundHolder> m_SoundHolders; // the first is the fallback for other materials
	engine::Ref<engine::AudioSource> m_StepAudioSource;
	std::vector<engine::Ref<engine::SceneObject>> m_LegTransforms;

private:
	struct ParticleInfo
	{
		engine::Ref<engine::ParticleSystem> m_Particle;
		engine::Vector2 m_OriginalSize; // minimum and maximum
	};

	static SoundParticleTable::Material MaterialBelow(const engine::Vector3& inPosition);
	engine::Task ShowParticle(engine::Ref<engine::SceneObject> inLeg, float inIntensity, int inId);

	engine::Template m_ParticleTemplate;
	engine::Ref<engine::SceneObject> m_ParticleHolder;
	std::vector<ParticleInfo> m_Particles;
	int m_ParticleTaskID = 0;
	bool m_IsInsideWater = false;
};

// Footsteps whenever a leg touches the ground.
class StepSoundsControllerBasedOnLegPosition final : public StepSoundsControllerBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

private:
	struct LegHolder
	{
		engine::Ref<engine::SceneObject> m_Leg;
		float m_PreviousHeight = 0.0f;
		float m_PrevPreviousHeight = 0.0f;
	};

	void HandlePlayerLoaded(engine::SceneObject& inModel);
	void HandleBodyShown(engine::SceneObject& inModel);
	void SetUpLegs();
	engine::Vector3 GetVelocity();
	bool HasTouchedDown();

	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel> m_Loader;
	engine::Ref<engine::CharacterController> m_CharacterController;
	bool m_ApproximateVelocity = true; // from the movement of the object
	engine::Vector3 m_PreviousPosition;
	std::vector<LegHolder> m_LegHolders;
	double m_NextStepTimeStamp = 0.0;
};

// Footsteps at regular distances on the ground.
class StepSoundsControllerBasedOnSpeedBase : public StepSoundsControllerBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override { m_TraveledDist = m_FallSpeed = 0.0f; }
	void HandleUpdate() override;

protected:
	virtual engine::Vector3 GetVelocity() const = 0;
	virtual bool IsGrounded() const;

	engine::Ref<engine::CharacterController> m_CharacterController;

private:
	float m_StepAfterDistance = 1.0f;
	float m_MinStepSeconds = 0.0f;                              // at higher speeds, the steps become longer
	float m_HeardFallSpeed = std::numeric_limits<float>::max(); // of a landing with a sound, in m/s
	float m_TraveledDist = 0.0f;
	double m_NextStepTimeStamp = 0.0;
	float m_FallSpeed = 0.0f; // in the air
};

// Ignores vertical movement.
class StepSoundsControllerBasedOnSpeedPlayer final : public StepSoundsControllerBasedOnSpeedBase
{
public:
	static void Describe(engine::TypeDescription& outType) { StepSoundsControllerBasedOnSpeedBase::Describe(outType); }

protected:
	engine::Vector3 GetVelocity() const override;
};
