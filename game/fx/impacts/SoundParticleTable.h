#pragma once

#include "engine/core/Template.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class AudioClip;
template <class Record>
class RecordDescription;
} // namespace engine

class PooledAudioSource;
class PooledParticle;
template <class T>
class SceneObjectPoolWithActiveList;

// Impact effects: particles and sounds by surface type and damage type.
namespace SoundParticleTable
{

// One effect. SoundParticleManager also keeps its object pools here.
struct ParticleAndSound
{
	std::vector<engine::Template> m_Particles; // at least one, each with a `PooledParticle`
	std::vector<std::shared_ptr<engine::AudioClip>> m_Sounds;
	engine::Template m_AudioSourceTemplate; // with a `PooledAudioSource`; required if there are sounds

	std::shared_ptr<SceneObjectPoolWithActiveList<PooledParticle>> ParticlePool;
	std::shared_ptr<SceneObjectPoolWithActiveList<PooledAudioSource>> AudioSourcePool; // null without sounds

	static void Describe(engine::RecordDescription<ParticleAndSound>& outRecord);
};

struct ParticleAndSoundByMaterial : ParticleAndSound
{
	DestructionDefs::DamageType m_DamageType = DestructionDefs::DamageType::ShotMedium;

	static void Describe(engine::RecordDescription<ParticleAndSoundByMaterial>& outRecord);
};

struct Item
{
	Material m_Material = Material::Default;
	ParticleAndSound m_DefaultParticleAndSound; // for damage types without an entry
	std::vector<ParticleAndSoundByMaterial> m_ParticleAndSound;

	ParticleAndSound& Find(DestructionDefs::DamageType inType);

	static void Describe(engine::RecordDescription<Item>& outRecord);
};

// Stored as data/PATH.impacts. The first matching row and entry are used.
struct Table
{
	std::vector<Item> m_Items;

	Item* Find(Material inMaterial);

	static std::shared_ptr<Table> LoadResource(const std::string& inPath);
	static void Describe(engine::RecordDescription<Table>& outRecord);
};

} // namespace SoundParticleTable
