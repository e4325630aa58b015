#include "game/fx/impacts/SoundParticleManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/pools/PooledAudioSource.h"
#include "game/core/pools/PooledParticle.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/fx/impacts/SoundParticleTable.h"
#include "game/settings/options/VideoSettings.h"

#include <limits>

using engine::SceneObject;
using engine::Vector3;
using Settings::BasicVideoQuality;
using SoundParticleTable::ParticleAndSound;

namespace
{

const engine::Registration<SoundParticleManager> SOUND_PARTICLE_MANAGER_REGISTRATION("SoundParticleManager");

constexpr int PARTICLES_PER_TEMPLATE = 3;
constexpr int SOUNDS_PER_EFFECT = 5;
constexpr float SWEEP_SECONDS = 10.0f;
constexpr float MAX_SOUND = 30.0f;

// For how many seconds a playing particle effect prevents a new one nearby.
float SuppressionSeconds(BasicVideoQuality inQuality)
{
	switch (inQuality)
	{
	case BasicVideoQuality::Low:
		return 0.6f;
	case BasicVideoQuality::Medium:
		return 0.4f;
	default:
		return 0.2f;
	}
}

std::string Describe(SoundParticleTable::Material inMaterial, DestructionDefs::DamageType inType)
{
	return std::string(engine::EnumName(inMaterial)) + "|" + std::string(engine::EnumName(inType));
}

} // namespace

SoundParticleManager::SoundParticleManager() = default;
SoundParticleManager::~SoundParticleManager() = default;

void SoundParticleManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Table", &SoundParticleManager::m_Table);
}

void SoundParticleManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_Table = m_Table != nullptr ? std::make_shared<SoundParticleTable::Table>(*m_Table)
	                             : std::make_shared<SoundParticleTable::Table>();
	m_VideoQuality = Settings::VideoSettings::m_Graphics.Value();
	m_ActiveLinkedParticles.reserve(10);
	for (SoundParticleTable::Item& item : m_Table->m_Items)
	{
		CreatePool(item.m_DefaultParticleAndSound);
		for (SoundParticleTable::ParticleAndSoundByMaterial& entry : item.m_ParticleAndSound)
		{
			CreatePool(entry);
		}
	}
}

void SoundParticleManager::HandleStarted()
{
	StartTask(Sweep());
}

void SoundParticleManager::CreatePool(ParticleAndSound& outEffect)
{
	outEffect.ParticlePool = SceneObjectPoolWithActiveList<PooledParticle>::CreatePool(
	    PARTICLES_PER_TEMPLATE * static_cast<int>(outEffect.m_Particles.size()), outEffect.m_Particles, &Holder());
	if (!outEffect.m_Sounds.empty())
	{
		outEffect.AudioSourcePool = SceneObjectPoolWithActiveList<PooledAudioSource>::CreatePool(
		    SOUNDS_PER_EFFECT, {outEffect.m_AudioSourceTemplate}, &Holder());
	}
}

std::optional<SoundParticleManager::ParticleAndSoundHolder>
SoundParticleManager::CreateSoundAndParticle(Material inMaterial, DamageType inDamageType, const Vector3& inPosition,
                                             const engine::Quaternion& inRotation, SceneObject* inLink,
                                             float inParticleDistanceFactor, float inSoundDistanceFactor)
{
	SoundParticleManager* const manager = Instance();
	if (manager == nullptr)
	{
		return std::nullopt;
	}
	SoundParticleTable::Item* const item = manager->m_Table->Find(inMaterial);
	if (item == nullptr)
	{
		engine::Log::Information("no item: " + ::Describe(inMaterial, inDamageType));
		return std::nullopt;
	}
	ParticleAndSound& effect = item->Find(inDamageType);
	ParticleAndSoundHolder made;
	made.m_Sound = manager->CreateSound(effect, inPosition, inLink, inSoundDistanceFactor);
	made.m_Particle = manager->CreateParticle(effect, inPosition, inRotation, inLink, inParticleDistanceFactor);
	return made;
}

PooledAudioSource* SoundParticleManager::CreateSound(ParticleAndSound& inEffect, const Vector3& inPosition,
                                                     SceneObject* inLink, float inDistanceFactor)
{
	PooledAudioSource* const sound =
	    inEffect.AudioSourcePool != nullptr
	        ? inEffect.AudioSourcePool->AcquireWithPositionLimit(
	              inPosition, inDistanceFactor * SOUND_OPTIMIZATION_DISTANCE, &CanPlaySoundNearby)
	        : nullptr;
	if (sound == nullptr)
	{
		return nullptr;
	}
	if (sound->m_AudioSource)
	{
		const int index = engine::Random::Range(0, static_cast<int>(inEffect.m_Sounds.size()));
		sound->m_AudioSource->SetClip(inEffect.m_Sounds[static_cast<std::size_t>(index)]);
	}
	sound->Holder().SetPosition(inPosition);
	if (inLink != nullptr)
	{
		AttachTo(*sound, *inLink, MAX_SOUND);
	}
	sound->Activate();
	return sound;
}

bool SoundParticleManager::CanPlaySoundNearby(const PooledAudioSource& inNearby)
{
	const engine::AudioSource* const source = inNearby.m_AudioSource.Get();
	return source == nullptr || !source->IsPlaying() || source->Clip() == nullptr ||
	       source->PlaybackTime() > source->Clip()->Length() * 0.5f;
}

PooledParticle* SoundParticleManager::CreateParticle(ParticleAndSound& inEffect, const Vector3& inPosition,
                                                     const engine::Quaternion& inRotation, SceneObject* inLink,
                                                     float inDistanceFactor)
{
	PooledParticle* const particle = inEffect.ParticlePool->AcquireWithPositionLimit(
	    inPosition, inDistanceFactor * PARTICLE_OPTIMIZATION_DISTANCE,
	    [this](const PooledParticle& inNearby) { return CanPlayParticleNearby(inNearby); });
	if (particle == nullptr)
	{
		return nullptr;
	}
	particle->Holder().SetPose(inPosition, inRotation);
	if (inLink != nullptr)
	{
		AttachTo(*particle, *inLink,
		         particle->IsLooped() ? std::numeric_limits<float>::max() : 2.0f * particle->RootParticleDuration());
	}
	particle->Activate();
	return particle;
}

bool SoundParticleManager::CanPlayParticleNearby(const PooledParticle& inNearby) const
{
	const engine::ParticleSystem* const system = inNearby.ParticleSystem();
	return system == nullptr || !system->IsPlaying() || system->PlaybackTime() > SuppressionSeconds(m_VideoQuality);
}

// --- Attached effects ---

void SoundParticleManager::AttachTo(PooledComponent& outEffect, SceneObject& inLink, float inMostSeconds)
{
	outEffect.Holder().SetParent(&inLink);
	outEffect.OnDeactivated.Add(this, &SoundParticleManager::ParticleOnOnDeactivated);
	m_ActiveLinkedParticles.push_back({outEffect, engine::Time::Now() + static_cast<double>(inMostSeconds)});
}

void SoundParticleManager::ParticleOnOnDeactivated(PooledComponentBase& inParticle)
{
	inParticle.OnDeactivated.Remove(this, &SoundParticleManager::ParticleOnOnDeactivated);
	inParticle.Holder().SetParent(&Holder());
	std::erase_if(m_ActiveLinkedParticles, [&inParticle](const ActiveParticleHolder& inHolder) {
		return inHolder.m_PooledParticle.Get() == &inParticle;
	});
}

void SoundParticleManager::ReturnToPool(PooledComponent& outParticle)
{
	outParticle.OnDeactivated.Remove(this, &SoundParticleManager::ParticleOnOnDeactivated);
	outParticle.Holder().SetParent(&Holder());
	outParticle.Deactivate(true);
}

// Returns attached effects to their pools if they can't return by themselves, because the object that they are attached
// to was disabled.
engine::Task SoundParticleManager::Sweep()
{
	do
	{
		co_await engine::Seconds(SWEEP_SECONDS);
		for (std::size_t i = 0; i < m_ActiveLinkedParticles.size();)
		{
			const ActiveParticleHolder holder = m_ActiveLinkedParticles[i];
			const bool isDue = !holder.m_PooledParticle || !holder.m_PooledParticle->Holder().IsActive() ||
			                   holder.m_TimeStamp < engine::Time::Now();
			if (!isDue)
			{
				++i;
				continue;
			}
			if (holder.m_PooledParticle)
			{
				ReturnToPool(*holder.m_PooledParticle);
			}
			m_ActiveLinkedParticles[i] = m_ActiveLinkedParticles.back();
			m_ActiveLinkedParticles.pop_back();
		}
	} while (IsEnabled());
}

// --- Changes to the table ---

void SoundParticleManager::AddParticleToTable(Material inMaterial, DamageType inDamageType,
                                              std::vector<engine::Template> inParticles,
                                              std::vector<std::shared_ptr<engine::AudioClip>> inSounds)
{
	if (Instance() != nullptr)
	{
		Instance()->AddParticleToTableInternal(inMaterial, inDamageType, std::move(inParticles), std::move(inSounds));
	}
}

void SoundParticleManager::AddParticleToTableInternal(Material inMaterial, DamageType inDamageType,
                                                      std::vector<engine::Template> inParticles,
                                                      std::vector<std::shared_ptr<engine::AudioClip>> inSounds)
{
	SoundParticleTable::Item* const item = m_Table->Find(inMaterial);
	if (item == nullptr)
	{
		engine::Log::Error("Material is not available! " + ::Describe(inMaterial, inDamageType));
		return;
	}
	if (&item->Find(inDamageType) != &item->m_DefaultParticleAndSound)
	{
		engine::Log::Error("Material is already present! " + ::Describe(inMaterial, inDamageType));
		return;
	}
	SoundParticleTable::ParticleAndSoundByMaterial entry;
	entry.m_DamageType = inDamageType;
	entry.m_Particles = std::move(inParticles);
	entry.m_Sounds = std::move(inSounds);
	entry.m_AudioSourceTemplate = item->m_DefaultParticleAndSound.m_AudioSourceTemplate;
	CreatePool(entry);
	item->m_ParticleAndSound.push_back(std::move(entry));
}

SoundParticleTable::Material SoundParticleManager::GetMaterialID(const engine::Collider& inCollider)
{
	const auto* const material = inCollider.GetComponent<SoundParticleMaterial>();
	return material != nullptr ? material->GetMaterial() : Material::Default;
}
