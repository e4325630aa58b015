/*
 * Registers three component types by name and describes the stored fields of those that have some.
 * MovePlayer is a bare marker and needs no description.
 */
#include "unused/core/scene/PlainTypes.h"

#include "engine/core/Fields.h"
#include "engine/physics/RigidBody.h"

namespace
{
const engine::Registration<CollisionDetector> COLLISION_DETECTOR("CollisionDetector");
const engine::Registration<MovePlayer> MOVE_PLAYER("MovePlayer");
const engine::Registration<PsdImportDataHolder> PSD_IMPORT_DATA_HOLDER("PsdImportDataHolder");
} // namespace

void CollisionDetector::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CharacterController", &CollisionDetector::m_CharacterController);
	outType.Field("m_SpeedMultiplier", &CollisionDetector::m_SpeedMultiplier);
}

// This is a plain record, not a component, so it isn't registered; it is stored as an element of
// PsdImportDataHolder's list.
void PsdImportData::Describe(engine::RecordDescription<PsdImportData>& outRecord)
{
	outRecord.Field("m_SourceFileName", &PsdImportData::m_SourceFileName);
	outRecord.Field("m_TargetPath", &PsdImportData::m_TargetPath);
	outRecord.Field("m_DisableAlpha", &PsdImportData::m_DisableAlpha);
}

void PsdImportDataHolder::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ImportData", &PsdImportDataHolder::m_ImportData);
}
