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

// Marks that are cut out of the surface they lie on, so that they also go round its edges. Each kind keeps a few; the
// oldest make room.
namespace DecalManager
{

enum class DecalType
{
	Blood,
	Other
};

struct DecalSettings
{
	float m_DecalProjectorOffset = 0.5f; // how far before the surface a decal begins, at most
	engine::Vector3 m_DecalProjectorScale{0.2f, 2.0f, 0.2f};
	float m_CullingAngle = 90.0f;
	float m_DecalMinimalDistance = 1.0f; // between two
	int m_MaxDecals = 5;

	static void Describe(engine::RecordDescription<DecalSettings>& outRecord);
};

// The template holds a `DecalSet`. Each kind is registered once at a time.
void RegisterDecal(DecalType inType, const engine::Template& inTemplate, const DecalSettings& inSettings);
void UnregisterDecal(DecalType inType);
// The kind must be registered. False: there is another one close by, or the surface has no mesh. The renderer is one
// nearby that has the light of the place.
bool CreateDecal(DecalType inType, const DestructionDefs::RaycastHit& inHit, const engine::Vector3& inDirection,
                 float inScale, const engine::Renderer* inReference = nullptr);

// What light is added to a decal where it looks that way. None: it is lit like everything else.
engine::Color ComputeSH9ForDecal(const engine::Vector3& inNormal, const engine::Renderer* inReference);
// Lights all decals of the kind from the lightmap of what was hit.
void ApplyLightMapping(DecalType inType, const DestructionDefs::RaycastHit& inHit);

} // namespace DecalManager

// Registers a kind of decals for as long as it is switched on.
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
