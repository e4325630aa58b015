/*
 * Keeps one global slot per decal type and places decals through it. DecalItem fills the slot when
 * enabled, which instantiates the template, and empties it when disabled. CreateDecal reads the
 * slot, copies the geometry of the object that was hit, builds a projector from the hit and the
 * settings, and lets the slot's DecalsMesh cut out the piece. While a slot is empty, CreateDecal
 * and ApplyLightMapping do nothing for that type.
 */
#include "unused/fx/impacts/DecalManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/DestructionDefs.h"
#include "unused/fx/impacts/DecalMesh.h"

#include <algorithm>
#include <array>
#include <optional>

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace DecalManager
{

namespace
{

constexpr float MESH_OFFSET = 0.01f;
// Cosine of the flattest angle of impact. Flatter ones are projected along the normal instead.
constexpr float MIN_IMPACT_COSINE = 0.7f;

struct DecalHolder
{
	// Can turn empty while the slot is still filled, so users test both.
	engine::Ref<DecalSet> m_Decals;
	DecalsMesh m_DecalsMesh;
	DecalSettings m_Settings;
	int m_UVRectangleIndex = 0; // for the next decal
};

// Indexed by the value of DecalType, so the size must grow with the enumeration. An empty entry
// means that the type isn't registered.
std::array<std::optional<DecalHolder>, 2> g_DecalList;

std::optional<DecalHolder>& Slot(DecalType inType)
{
	return g_DecalList[static_cast<std::size_t>(inType)];
}

// Copies the geometry, preferring the collider's mesh. That path leaves the lightmap coordinates
// empty; the renderer's mesh supplies them.
std::optional<DecalSurface> FindSurface(const SceneObject& inObject)
{
	DecalSurface surface;
	surface.ToWorld = inObject.LocalToWorld();
	const auto* collider = inObject.GetComponent<engine::MeshCollider>();
	const auto* renderer = inObject.GetComponent<engine::MeshRenderer>();
	if (collider != nullptr && collider->Mesh() != nullptr)
	{
		surface.Vertices = collider->Mesh()->Vertices;
		surface.Triangles.assign(collider->Mesh()->Triangles.begin(), collider->Mesh()->Triangles.end());
		return surface;
	}
	if (renderer != nullptr && renderer->Mesh() != nullptr)
	{
		for (const engine::MeshVertex& vertex : renderer->Mesh()->Vertices())
		{
			surface.Vertices.push_back(vertex.Position);
			surface.LightmapUvs.push_back(vertex.LightmapUv);
		}
		surface.Triangles = renderer->Mesh()->Indices();
		return surface;
	}
	return std::nullopt;
}

} // namespace

void DecalSettings::Describe(engine::RecordDescription<DecalSettings>& outRecord)
{
	outRecord.Field("m_DecalProjectorOffset", &DecalSettings::m_DecalProjectorOffset);
	outRecord.Field("m_DecalProjectorScale", &DecalSettings::m_DecalProjectorScale);
	outRecord.Field("m_CullingAngle", &DecalSettings::m_CullingAngle);
	outRecord.Field("m_DecalMinimalDistance", &DecalSettings::m_DecalMinimalDistance);
	outRecord.Field("m_MaxDecals", &DecalSettings::m_MaxDecals);
}

void RegisterDecal(DecalType inType, const engine::Template& inTemplate, const DecalSettings& inSettings)
{
	if (Slot(inType))
	{
		engine::Log::Error("Decal is already registered!");
		return;
	}
	SceneObject* const object = inTemplate.Instantiate();
	auto* const decals = object != nullptr ? object->GetComponentInChildren<DecalSet>() : nullptr;
	if (decals == nullptr)
	{
		engine::Log::Error("No decal set in the template " + inTemplate.Path());
		return;
	}
	object->SetPose({}, {});
	// The lift off the surface is measured in the set's local units, so a scaled root would change
	// its height.
	object->SetLocalScale(Vector3::One());
	Slot(inType).emplace(DecalHolder{decals, DecalsMesh(*decals), inSettings});
}

void UnregisterDecal(DecalType inType)
{
	if (!Slot(inType))
	{
		engine::Log::Error("Decal is already unregistered!");
	}
	// Resetting an empty slot has no effect, so the error path may run on into this line.
	Slot(inType).reset();
}

engine::Color ComputeSH9ForDecal(const Vector3&, const engine::Renderer*)
{
	return {0.0f, 0.0f, 0.0f, 1.0f};
}

void ApplyLightMapping(DecalType inType, const DestructionDefs::RaycastHit& inHit)
{
	const std::optional<DecalHolder>& holder = Slot(inType);
	const auto* hit = inHit.transform ? inHit.transform->GetComponent<engine::Renderer>() : nullptr;
	engine::Renderer* const own = holder && holder->m_Decals ? holder->m_Decals->Renderer() : nullptr;
	if (hit != nullptr && own != nullptr)
	{
		// One renderer draws all decals of a type, so the latest call also changes the older ones.
		own->SetLightmapIndex(hit->LightmapIndex());
	}
}

bool CreateDecal(DecalType inType, const DestructionDefs::RaycastHit& inHit, const Vector3& inDirection, float inScale,
                 const engine::Renderer* inReference)
{
	std::optional<DecalHolder>& holder = Slot(inType);
	if (NetworkingUtilities::IsServer() || !holder || !holder->m_Decals || !inHit.collider)
	{
		return false;
	}
	const DecalSettings& settings = holder->m_Settings;
	const std::vector<DecalProjector>& projectors = holder->m_DecalsMesh.Projectors();
	// Measures to the projectors, which float above their surfaces. A second hit on the same spot
	// at scale 1 is 0.5 away from the first projector, which is still below the default of 1.
	const bool isCrowded = std::any_of(projectors.begin(), projectors.end(), [&](const DecalProjector& inProjector) {
		return Distance(inProjector.Position, inHit.point) < settings.m_DecalMinimalDistance;
	});
	const std::optional<DecalSurface> surface = FindSurface(inHit.collider->Holder());
	// Tested before the oldest decal is removed, so that a refused hit doesn't cost an existing
	// one.
	if (isCrowded || !surface)
	{
		return false;
	}
	// RemoveOldest needs at least one projector, hence the test for empty even if the maximum is
	// 0. With a maximum of 5, the sixth decal replaces the first.
	if (!projectors.empty() && static_cast<int>(projectors.size()) >= settings.m_MaxDecals)
	{
		holder->m_DecalsMesh.RemoveOldest();
	}
	// The direction must be of unit length and point away from the surface. Tilted by 30 degrees
	// it has a cosine of 0.87 and is kept; at 60 degrees, with 0.5, the normal replaces it.
	const Vector3 direction = Dot(inDirection, inHit.normal) < MIN_IMPACT_COSINE ? inHit.normal : inDirection;
	DecalProjector projector;
	// Small decals start closer to the surface: scale 0.6 gives 0.3, while scale 2 is capped at
	// the default 0.5.
	projector.Position = inHit.point + direction * std::min(settings.m_DecalProjectorOffset, inScale * 0.5f);
	// Applied from right to left: a random spin about the y axis, then a tilt that, with the look
	// rotation, turns the y axis along the direction. The box therefore reaches down into the
	// surface, and the culling test can use the y axis.
	projector.Rotation = Quaternion::LookRotation(-direction) * Quaternion::FromAxis(-90.0f, Vector3::Right()) *
	                     Quaternion::FromAxis(engine::Random::Range(0.0f, 360.0f), Vector3::Up());
	projector.Scale = settings.m_DecalProjectorScale * inScale;
	projector.CullingAngle = settings.m_CullingAngle;
	projector.MeshOffset = MESH_OFFSET;
	projector.AddedLight = ComputeSH9ForDecal(inHit.normal, inReference);
	projector.UVRectangle = holder->m_Decals->UVRectangle(holder->m_UVRectangleIndex);
	holder->m_DecalsMesh.Add(projector, *surface);
	holder->m_DecalsMesh.Update();
	// Cycles through the areas: three give 0, 1, 2, 0. The lower bound of 1 avoids a division by
	// zero when the list is empty.
	holder->m_UVRectangleIndex = (holder->m_UVRectangleIndex + 1) % std::max(holder->m_Decals->UVRectangleCount(), 1);
	return true;
}

} // namespace DecalManager

namespace
{
const engine::Registration<DecalItem> DECAL_ITEM_REGISTRATION("DecalItem");
} // namespace

void DecalItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_DecalType", &DecalItem::m_DecalType);
	outType.Field("m_DecalTemplate", &DecalItem::m_DecalTemplate);
	outType.Field("m_Settings", &DecalItem::m_Settings);
}

void DecalItem::HandleEnabled()
{
	DecalManager::RegisterDecal(m_DecalType, m_DecalTemplate, m_Settings);
}

void DecalItem::HandleDisabled()
{
	DecalManager::UnregisterDecal(m_DecalType);
}
