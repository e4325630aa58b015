#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "engine/maths/Vector.h"

namespace engine
{
class Renderer;
struct Color;
template <class Record>
class RecordDescription;
} // namespace engine

namespace DestructionDefs
{
struct RaycastHit;
}

// Mesh decals: cut out of the surface's geometry, so that they also wrap around its edges. Each type has a maximum
// number; the oldest decal is removed for a new one.
namespace DecalManager
{

enum class DecalType
{
	Blood,
	Other
};

struct DecalSettings
{
	float m_DecalProjectorOffset = 0.5f; // maximum distance of the projector from the surface
	engine::Vector3 m_DecalProjectorScale{0.2f, 2.0f, 0.2f};
	float m_CullingAngle = 90.0f;
	float m_DecalMinimalDistance = 1.0f; // between two decals
	int m_MaxDecals = 5;

	static void Describe(engine::RecordDescription<DecalSettings>& outRecord);
};

// The template must contain a `DecalSet`. A type can't be registered twice.
void RegisterDecal(DecalType inType, const engine::Template& inTemplate, const DecalSettings& inSettings);
void UnregisterDecal(DecalType inType);
// Returns false if another decal is too close, the surface has no mesh, or the type isn't registered; always on the
// server. inReference has no effect.
bool CreateDecal(DecalType inType, const DestructionDefs::RaycastHit& inHit, const engine::Vector3& inDirection,
                 float inScale, const engine::Renderer* inReference = nullptr);

// Meant for ambient light from spherical harmonics, but ignores its arguments: always returns black, which adds no
// light.
engine::Color ComputeSH9ForDecal(const engine::Vector3& inNormal, const engine::Renderer* inReference);
// Lights all decals of the type with the lightmap of the object that was hit.
void ApplyLightMapping(DecalType inType, const DestructionDefs::RaycastHit& inHit);

} // namespace DecalManager

// Registers a decal type while it is enabled.
class DecalItem final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	DecalManager::DecalType m_DecalType = DecalManager::DecalType::Blood;
	engine::Template m_DecalTemplate;
	DecalManager::DecalSettings m_Settings;
};
