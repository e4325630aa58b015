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

// Which particles and sounds an impact makes, by what was hit and what hit it.
namespace SoundParticleTable
{

// One effect. The manager that plays it keeps its pools here.
struct ParticleAndSound
{
	std::vector<engine::Template> m_Particles; // at least one, each with a `PooledParticle`
	std::vector<std::shared_ptr<engine::AudioClip>> m_Sounds;
	engine::Template m_AudioSourceTemplate; // with a `PooledAudioSource`; wanted as soon as there are clips

	std::shared_ptr<SceneObjectPoolWithActiveList<PooledParticle>> ParticlePool;
	std::shared_ptr<SceneObjectPoolWithActiveList<PooledAudioSource>> AudioSourcePool; // none without clips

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
	ParticleAndSound m_DefaultParticleAndSound; // for damage without an entry of its own
	std::vector<ParticleAndSoundByMaterial> m_ParticleAndSound;

	ParticleAndSound& Find(DestructionDefs::DamageType inType);

	static void Describe(engine::RecordDescription<Item>& outRecord);
};

// Stored as data/PATH.impacts. The first row and the first entry that match are the ones that count.
struct Table
{
	std::vector<Item> m_Items;

	Item* Find(Material inMaterial);

	static std::shared_ptr<Table> LoadResource(const std::string& inPath);
	static void Describe(engine::RecordDescription<Table>& outRecord);
};

} // namespace SoundParticleTable

struct SoundParticleTable_Wrapper : SoundParticleTable::Table
{
};
