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

// Shows and sounds impacts, but not again where the same one is still fresh. A scene may be without one; then, and
// where the table has no row, nothing happens.
class SoundParticleManager final : public Singletons::ComponentSingleton<SoundParticleManager>
{
public:
	using Material = SoundParticleTable::Material;
	using DamageType = DestructionDefs::DamageType;

	// Within these many metres a fresh effect stands for a new one.
	static constexpr float PARTICLE_OPTIMIZATION_DISTANCE = 2.0f;
	static constexpr float SOUND_OPTIMIZATION_DISTANCE = 3.0f;

	// What was played; either may be missing.
	struct ParticleAndSoundHolder
	{
		PooledAudioSource* m_Sound = nullptr;
		PooledParticle* m_Particle = nullptr;
	};

	// The effect moves with the link, if there is one. The factors stretch the distances above.
	static std::optional<ParticleAndSoundHolder>
	CreateSoundAndParticle(Material inMaterial, DamageType inDamageType, const engine::Vector3& inPosition,
	                       const engine::Quaternion& inRotation, engine::SceneObject* inLink = nullptr,
	                       float inParticleDistanceFactor = 1.0f, float inSoundDistanceFactor = 1.0f);
	// An effect of its own for a kind of damage; the material must have a row, and no such entry yet.
	static void AddParticleToTable(Material inMaterial, DamageType inDamageType,
	                               std::vector<engine::Template> inParticles,
	                               std::vector<std::shared_ptr<engine::AudioClip>> inSounds);
	static Material GetMaterialID(const engine::Collider& inCollider);

	SoundParticleManager();
	~SoundParticleManager() override;
	void HandleCreated() override;
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// An effect that moves with something of somebody else's.
	struct ActiveParticleHolder
	{
		engine::Ref<PooledComponent> m_PooledParticle; // or a sound
		double m_TimeStamp = 0.0;                      // when it should have come back by itself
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

	void MoveWith(PooledComponent& outEffect, engine::SceneObject& inLink, float inMostSeconds);
	void ParticleOnOnDeactivated(PooledComponentBase& inParticle);
	void ReturnToPool(PooledComponent& outParticle);
	engine::Task Sweep();

	std::shared_ptr<SoundParticleTable::Table> m_Table; // its own copy once it is awake
	std::vector<ActiveParticleHolder> m_ActiveLinkedParticles;
	Settings::BasicVideoQuality m_VideoQuality{};
};
