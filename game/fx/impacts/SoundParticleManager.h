#pragma once

#include "engine/maths/Quaternion.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <optional>
#include <vector>

namespace engine
{
class AudioClip;
class Collider;
class Template;
} // namespace engine

namespace Settings
{
enum class BasicVideoQuality;
}

namespace SoundParticleTable
{
struct Item;
struct ParticleAndSound;
struct Table;
} // namespace SoundParticleTable

class PooledAudioSource;
class PooledComponent;
class PooledComponentBase;
class PooledParticle;

// Plays impact effects (particles and sounds) from object pools. Skips an effect if the same one has just been played
// nearby. Plays nothing if the scene has no manager or the table has no row for the material.
class SoundParticleManager final : public Singletons::ComponentSingleton<SoundParticleManager>
{
public:
	using Material = SoundParticleTable::Material;
	using DamageType = DestructionDefs::DamageType;

	// In metres. An effect is skipped if the same one has just been played within this distance.
	static constexpr float PARTICLE_OPTIMIZATION_DISTANCE = 2.0f;
	static constexpr float SOUND_OPTIMIZATION_DISTANCE = 3.0f;

	// The played effect. Either part may be nullptr.
	struct ParticleAndSoundHolder
	{
		PooledAudioSource* m_Sound = nullptr;
		PooledParticle* m_Particle = nullptr;
	};

	// Attaches the effect to inLink, if given. The factors scale the distances above.
	static std::optional<ParticleAndSoundHolder>
	CreateSoundAndParticle(Material inMaterial, DamageType inDamageType, const engine::Vector3& inPosition,
	                       const engine::Quaternion& inRotation, engine::SceneObject* inLink = nullptr,
	                       float inParticleDistanceFactor = 1.0f, float inSoundDistanceFactor = 1.0f);
	static Material GetMaterialID(const engine::Collider& inCollider);

	SoundParticleManager();
	~SoundParticleManager() override;
	void HandleCreated() override;
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Adds a separate effect for a damage type. The material must have a row, but no entry for that type yet.
	static void AddParticleToTable(Material inMaterial, DamageType inDamageType,
	                               std::vector<engine::Template> inParticles,
	                               std::vector<std::shared_ptr<engine::AudioClip>> inSounds);

private:
	// An effect that is attached to another object.
	struct ActiveParticleHolder
	{
		engine::Ref<PooledComponent> m_PooledParticle; // particles or sound
		double m_TimeStamp = 0.0;                      // latest time of its return to the pool
	};

	void CreatePool(SoundParticleTable::ParticleAndSound& outEffect);
	void AddParticleToTableInternal(Material inMaterial, DamageType inDamageType,
	                                std::vector<engine::Template> inParticles,
	                                std::vector<std::shared_ptr<engine::AudioClip>> inSounds);
	PooledAudioSource* CreateSound(SoundParticleTable::ParticleAndSound& inEffect, const engine::Vector3& inPosition,
	                               engine::SceneObject* inLink, float inDistanceFactor);
	PooledParticle* CreateParticle(SoundParticleTable::ParticleAndSound& inEffect, const engine::Vector3& inPosition,
	                               const engine::Quaternion& inRotation, engine::SceneObject* inLink,
	                               float inDistanceFactor);
	static bool CanPlaySoundNearby(const PooledAudioSource& inNearby);
	bool CanPlayParticleNearby(const PooledParticle& inNearby) const;

	void AttachTo(PooledComponent& outEffect, engine::SceneObject& inLink, float inMostSeconds);
	void ParticleOnOnDeactivated(PooledComponentBase& inParticle);
	void ReturnToPool(PooledComponent& outParticle);
	engine::Task Sweep();

	std::shared_ptr<SoundParticleTable::Table> m_Table; // replaced by an own copy in HandleCreated
	std::vector<ActiveParticleHolder> m_ActiveLinkedParticles;
	Settings::BasicVideoQuality m_VideoQuality{};
};
