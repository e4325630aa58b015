#include "game/fx/impacts/SoundParticleTable.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/DataFile.h"

#include <algorithm>

namespace SoundParticleTable
{

namespace
{

template <class Record>
void DescribeEffect(Record& outRecord)
{
	outRecord.Field("m_Particles", &ParticleAndSound::m_Particles);
	outRecord.Field("m_Sounds", &ParticleAndSound::m_Sounds);
	outRecord.Field("m_AudioSourceTemplate", &ParticleAndSound::m_AudioSourceTemplate);
}

} // namespace

void ParticleAndSound::Describe(engine::RecordDescription<ParticleAndSound>& outRecord)
{
	DescribeEffect(outRecord);
}

void ParticleAndSoundByMaterial::Describe(engine::RecordDescription<ParticleAndSoundByMaterial>& outRecord)
{
	DescribeEffect(outRecord);
	outRecord.Field("m_DamageType", &ParticleAndSoundByMaterial::m_DamageType);
}

ParticleAndSound& Item::Find(DestructionDefs::DamageType inType)
{
	const auto found =
	    std::find_if(m_ParticleAndSound.begin(), m_ParticleAndSound.end(),
	                 [inType](const ParticleAndSoundByMaterial& inEntry) { return inEntry.m_DamageType == inType; });
	return found != m_ParticleAndSound.end() ? *found : m_DefaultParticleAndSound;
}

void Item::Describe(engine::RecordDescription<Item>& outRecord)
{
	outRecord.Field("m_Material", &Item::m_Material);
	outRecord.Field("m_DefaultParticleAndSound", &Item::m_DefaultParticleAndSound);
	outRecord.Field("m_ParticleAndSound", &Item::m_ParticleAndSound);
}

Item* Table::Find(Material inMaterial)
{
	const auto found = std::find_if(m_Items.begin(), m_Items.end(),
	                                [inMaterial](const Item& inItem) { return inItem.m_Material == inMaterial; });
	return found != m_Items.end() ? &*found : nullptr;
}

std::shared_ptr<Table> Table::LoadResource(const std::string& inPath)
{
	return engine::DataFile::Load<Table>(inPath, ".impacts");
}

void Table::Describe(engine::RecordDescription<Table>& outRecord)
{
	outRecord.Field("m_Items", &Table::m_Items);
}

} // namespace SoundParticleTable
