#include "game/player/control/StepSounds.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/player/control/PlayerController.h"

#include <algorithm>
#include <cmath>

using engine::SceneObject;
using engine::Vector3;
using SoundParticleTable::Material;

namespace
{

const engine::Registration<StepSoundsControllerBasedOnLegPosition>
    STEP_SOUNDS_BY_LEGS_REGISTRATION("StepSoundsControllerBasedOnLegPosition");
const engine::Registration<StepSoundsControllerBasedOnSpeedPlayer>
    STEP_SOUNDS_OF_PLAYER_REGISTRATION("StepSoundsControllerBasedOnSpeedPlayer");

constexpr float ABOVE_GROUND = 0.05f;
constexpr float LOOK_DOWN = 0.1f;
constexpr float STANDING_SPEED_SQUARED = 0.1f;
constexpr double SECONDS_BETWEEN_STEPS = 0.3;
constexpr float FALLING_SPEED = 1.0f;
// Compared with a step.
constexpr float LANDING_VOLUME = 1.6f;
constexpr float LANDING_PITCH = 0.8f;
// The speed of a fast runner. Teleported characters seem faster, and would fill a hall with dust.
constexpr float MAX_DUST = 7.0f;

} // namespace

// --- Shared ---

void StepSoundsControllerBase::SoundHolder::Describe(engine::RecordDescription<SoundHolder>& outRecord)
{
	outRecord.Field("m_Material", &SoundHolder::m_Material);
	outRecord.Field("m_AudioClips", &SoundHolder::m_AudioClips);
}

void StepSoundsControllerBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SoundHolders", &StepSoundsControllerBase::m_SoundHolders);
	outType.Field("m_StepAudioSource", &StepSoundsControllerBase::m_StepAudioSource);
	outType.Field("m_ParticleTemplate", &StepSoundsControllerBase::m_ParticleTemplate);
	outType.Field("m_LegTransforms", &StepSoundsControllerBase::m_LegTransforms);
}

void StepSoundsControllerBase::HandleCreated()
{
	if (NetworkingUtilities::IsServer())
	{
		SetEnabled(false);
		return;
	}
	if (m_ParticleTemplate)
	{
		m_ParticleHolder = m_ParticleTemplate.Instantiate();
		for (engine::ParticleSystem* particle : m_ParticleHolder->GetComponentsInChildren<engine::ParticleSystem>(true))
		{
			m_Particles.push_back({particle, {particle->StartSizeMin(), particle->StartSizeMax()}});
		}
	}
}

void StepSoundsControllerBase::HandleDisabled()
{
	m_IsInsideWater = false;
	++m_ParticleTaskID;
}

void StepSoundsControllerBase::HandleDestroyed()
{
	if (m_ParticleHolder)
	{
		m_ParticleHolder->Destroy();
	}
}

Material StepSoundsControllerBase::MaterialBelow(const Vector3& inPosition)
{
	const auto hit = engine::PhysicsWorld::Raycast({inPosition + Vector3::Up() * ABOVE_GROUND, -Vector3::Up()},
	                                               LOOK_DOWN, Physics::StaticObjects);
	const auto* surface = hit ? hit->Collider->GetComponent<SoundParticleMaterial>() : nullptr;
	return surface != nullptr ? surface->GetMaterial() : Material::Default;
}

void StepSoundsControllerBase::PlayRandomSound(float inVolume, float inPitch)
{
	if (m_SoundHolders.empty() || !m_StepAudioSource)
	{
		return;
	}
	const Material material = MaterialBelow(Holder().Position());
	const auto found = std::find_if(m_SoundHolders.begin(), m_SoundHolders.end(),
	                                [&](const SoundHolder& inHolder) { return inHolder.m_Material == material; });
	const SoundHolder& sounds = found != m_SoundHolders.end() ? *found : m_SoundHolders.front();
	if (!sounds.m_AudioClips.empty())
	{
		const int chosen = engine::Random::Range(0, static_cast<int>(sounds.m_AudioClips.size()));
		m_StepAudioSource->SetPitch(inPitch);
		m_StepAudioSource->PlayOneShot(sounds.m_AudioClips[static_cast<std::size_t>(chosen)], inVolume);
	}
}

void StepSoundsControllerBase::PlayStepParticle(float inIntensity)
{
	SceneObject* highest = nullptr;
	for (const engine::Ref<SceneObject>& leg : m_LegTransforms)
	{
		if (leg && (highest == nullptr || leg->Position().Y > highest->Position().Y))
		{
			highest = leg.Get();
		}
	}
	if (m_ParticleHolder && highest != nullptr)
	{
		StartTask(ShowParticle(highest, inIntensity, ++m_ParticleTaskID));
	}
}

engine::Task StepSoundsControllerBase::ShowParticle(engine::Ref<SceneObject> inLeg, float inIntensity, int inId)
{
	co_await engine::NextFrame();
	if (inId != m_ParticleTaskID || !inLeg || !m_ParticleHolder)
	{
		co_return;
	}
	m_ParticleHolder->SetParent(inLeg.Get(), engine::KeepPose::Reset);
	m_ParticleHolder->SetRotation(Holder().Rotation());
	const float size = std::min(inIntensity, MAX_DUST);
	for (const ParticleInfo& info : m_Particles)
	{
		if (info.m_Particle)
		{
			info.m_Particle->SetStartSize(info.m_OriginalSize.X * size, info.m_OriginalSize.Y * size);
			info.m_Particle->Play();
		}
	}
}

// --- By leg position ---

void StepSoundsControllerBasedOnLegPosition::Describe(engine::TypeDescription& outType)
{
	StepSoundsControllerBase::Describe(outType);
	outType.Field("m_Loader", &StepSoundsControllerBasedOnLegPosition::m_Loader);
	outType.Field("m_CharacterController", &StepSoundsControllerBasedOnLegPosition::m_CharacterController);
	outType.Field("m_ApproximateVelocity", &StepSoundsControllerBasedOnLegPosition::m_ApproximateVelocity);
}

void StepSoundsControllerBasedOnLegPosition::HandleCreated()
{
	StepSoundsControllerBase::HandleCreated();
	if (!m_CharacterController)
	{
		m_CharacterController = GetComponentInParents<engine::CharacterController>();
	}
	m_PreviousPosition = Holder().Position();
	if (m_Loader)
	{
		m_Loader->OnPlayerLoaded.Add(this, &StepSoundsControllerBasedOnLegPosition::HandlePlayerLoaded);
		m_Loader->OnBodyShown.Add(this, &StepSoundsControllerBasedOnLegPosition::HandleBodyShown);
	}
	SetUpLegs();
}

void StepSoundsControllerBasedOnLegPosition::HandleDisabled()
{
	StepSoundsControllerBase::HandleDisabled();
	if (m_Loader)
	{
		m_Loader->OnPlayerLoaded.Remove(this, &StepSoundsControllerBasedOnLegPosition::HandlePlayerLoaded);
	}
}

void StepSoundsControllerBasedOnLegPosition::HandlePlayerLoaded(SceneObject& inModel)
{
	m_Loader->OnPlayerLoaded.Remove(this, &StepSoundsControllerBasedOnLegPosition::HandlePlayerLoaded);
	const auto* legs = inModel.GetComponentInChildren<LegsPointer>(true);
	if (m_LegTransforms.empty() && legs != nullptr)
	{
		m_LegTransforms = legs->m_LegTransforms;
	}
	SetUpLegs();
}

// The legs of a hidden body don't move, so those of the shown one are used.
void StepSoundsControllerBasedOnLegPosition::HandleBodyShown(SceneObject& inModel)
{
	if (const auto* legs = inModel.GetComponentInChildren<LegsPointer>(true))
	{
		m_LegTransforms = legs->m_LegTransforms;
		SetUpLegs();
	}
}

void StepSoundsControllerBasedOnLegPosition::SetUpLegs()
{
	m_LegHolders.clear();
	for (const engine::Ref<SceneObject>& leg : m_LegTransforms)
	{
		m_LegHolders.push_back({leg});
	}
}

Vector3 StepSoundsControllerBasedOnLegPosition::GetVelocity()
{
	if (!m_ApproximateVelocity)
	{
		const bool isGrounded = m_CharacterController && m_CharacterController->IsGrounded();
		return isGrounded ? m_CharacterController->Velocity() : Vector3::Zero();
	}
	const Vector3 way = Holder().Position() - std::exchange(m_PreviousPosition, Holder().Position());
	const Vector3 velocity = engine::Time::Delta() > 0.0f ? way / engine::Time::Delta() : Vector3::Zero();
	return std::abs(velocity.Y) < FALLING_SPEED ? velocity : Vector3::Zero();
}

bool StepSoundsControllerBasedOnLegPosition::HasTouchedDown()
{
	bool hasTouched = false;
	for (LegHolder& holder : m_LegHolders)
	{
		if (holder.m_Leg)
		{
			const float height = holder.m_Leg->Position().Y - Holder().Position().Y;
			// The previous height was a local minimum.
			hasTouched |= holder.m_PrevPreviousHeight >= holder.m_PreviousHeight && holder.m_PreviousHeight < height;
			holder.m_PrevPreviousHeight = std::exchange(holder.m_PreviousHeight, height);
		}
	}
	return hasTouched;
}

void StepSoundsControllerBasedOnLegPosition::HandleUpdate()
{
	const Vector3 velocity = GetVelocity();
	if (velocity.SquaredLength() < STANDING_SPEED_SQUARED || engine::Time::Now() < m_NextStepTimeStamp ||
	    !HasTouchedDown())
	{
		return;
	}
	m_NextStepTimeStamp = engine::Time::Now() + SECONDS_BETWEEN_STEPS;
	PlayRandomSound(engine::Clamp01(velocity.Length()), 1.0f);
	PlayStepParticle(velocity.Length());
}

// --- By distance ---

void StepSoundsControllerBasedOnSpeedBase::Describe(engine::TypeDescription& outType)
{
	StepSoundsControllerBase::Describe(outType);
	outType.Field("m_StepAfterDistance", &StepSoundsControllerBasedOnSpeedBase::m_StepAfterDistance);
	outType.Field("m_MinStepSeconds", &StepSoundsControllerBasedOnSpeedBase::m_MinStepSeconds);
	outType.Field("m_HeardFallSpeed", &StepSoundsControllerBasedOnSpeedBase::m_HeardFallSpeed);
}

void StepSoundsControllerBasedOnSpeedBase::HandleCreated()
{
	StepSoundsControllerBase::HandleCreated();
	m_CharacterController = GetComponentInParents<engine::CharacterController>();
}

bool StepSoundsControllerBasedOnSpeedBase::IsGrounded() const
{
	return m_CharacterController && m_CharacterController->IsGrounded();
}

void StepSoundsControllerBasedOnSpeedBase::HandleUpdate()
{
	if (IsInsideWater() || !m_StepAudioSource)
	{
		return;
	}
	if (!IsGrounded())
	{
		m_FallSpeed = m_CharacterController ? -m_CharacterController->Velocity().Y : 0.0f;
		return;
	}
	if (std::exchange(m_FallSpeed, 0.0f) >= m_HeardFallSpeed)
	{
		PlayRandomSound(LANDING_VOLUME, LANDING_PITCH);
		m_TraveledDist = 0.0f;
	}
	const Vector3 velocity = GetVelocity();
	if (velocity.SquaredLength() <= STANDING_SPEED_SQUARED)
	{
		m_TraveledDist = 0.0f;
		return;
	}
	m_TraveledDist += velocity.Length() * engine::Time::Delta();
	if (m_TraveledDist > m_StepAfterDistance && engine::Time::Now() >= m_NextStepTimeStamp)
	{
		// Counts from the end of the last pause. Otherwise each step of a sprinter would wait for the next frame, and
		// lag behind the swaying view.
		const double lastFrame = engine::Time::Now() - engine::Time::Delta();
		m_NextStepTimeStamp = std::max(m_NextStepTimeStamp, lastFrame) + m_MinStepSeconds;
		PlayRandomSound(1.0f, engine::Random::Range(0.9f, 1.1f));
		m_TraveledDist = 0.0f;
	}
}

Vector3 StepSoundsControllerBasedOnSpeedPlayer::GetVelocity() const
{
	const Vector3& velocity = m_CharacterController->Velocity();
	return {velocity.X, 0.0f, velocity.Z};
}
