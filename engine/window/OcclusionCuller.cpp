#include "engine/window/OcclusionCuller.h"

#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/window/RenderState.h"
#include "engine/window/ShaderCache.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

constexpr std::size_t MAX_BOXES = 64;
// Minimum apparent size of an occluder: half its size / distance.
constexpr float MIN_SIZE = 0.04f;
// Objects closer than this are never culled, since the weapon in hand is drawn over everything.
constexpr float ALWAYS_SEEN = 3.0f;
// A box hides slightly less than its size, because of the size of pixels and the near plane.
constexpr float MARGIN = 0.02f;
constexpr float MIN_DISTANCE = 0.3f;

bool IsSolidBox(const MeshRenderer& inRenderer)
{
	static const std::shared_ptr<Mesh> BOX = Resources::Load<Mesh>("Shapes/Box");
	if (inRenderer.Mesh() != BOX || inRenderer.SharedMaterials().size() != 1 ||
	    inRenderer.SharedMaterials().front() == nullptr)
	{
		return false;
	}
	const RenderState& state = GpuMaterial::Find(*inRenderer.SharedMaterials().front()).Surface;
	constexpr std::uint32_t UNFIT = CUTOUT | HELD | PROJECTED | OUTLINE | SILHOUETTE;
	return state.Blend == ShaderBlend::None && (state.Features & UNFIT) == 0;
}

} // namespace

void OcclusionCuller::Begin(const Vector3& inEye)
{
	m_Eye = inEye;
	m_Candidates.clear();
	m_Volumes.clear();
}

void OcclusionCuller::AddCandidate(const MeshRenderer& inRenderer, const Bounds& inBounds)
{
	const Vector3& half = inBounds.HalfExtents;
	// The middle one of the three extents: flat boxes hide as much as thick ones, but rods do not.
	const float middle = std::max(std::min(half.X, half.Y), std::min(std::max(half.X, half.Y), half.Z));
	const float size = middle / std::max(Distance(inBounds.Center, m_Eye), 1.0f);
	if (size > MIN_SIZE && IsSolidBox(inRenderer))
	{
		m_Candidates.push_back({&inRenderer, size});
	}
}

void OcclusionCuller::Finish()
{
	const std::size_t count = std::min(m_Candidates.size(), MAX_BOXES);
	std::partial_sort(m_Candidates.begin(), m_Candidates.begin() + static_cast<std::ptrdiff_t>(count),
	                  m_Candidates.end(),
	                  [](const Candidate& inA, const Candidate& inB) { return inA.Size > inB.Size; });
	for (std::size_t i = 0; i < count; ++i)
	{
		AddBox(m_Candidates[i].Renderer->Holder());
	}
}

void OcclusionCuller::OcclusionVolume::Add(const Vector3& inNormal, const Vector3& inPoint)
{
	Planes[Count] = {inNormal, Dot(inNormal, inPoint)};
	++Count;
}

void OcclusionCuller::AddBox(const SceneObject& inObject)
{
	const std::array<float, 16>& m = inObject.LocalToWorld().M;
	const Vector3 center{m[12], m[13], m[14]};
	std::array<Vector3, 3> axes; // from the centre to the faces
	std::array<int, 3> front{};  // side that faces the camera; 0: neither
	OcclusionVolume volume;
	bool isFarEnough = false;
	for (std::size_t i = 0; i < 3; ++i)
	{
		const Vector3 whole{m[i * 4] * 0.5f, m[i * 4 + 1] * 0.5f, m[i * 4 + 2] * 0.5f};
		const float length = whole.Length();
		if (length < MARGIN * 2.0f)
		{
			return;
		}
		const Vector3 direction = whole * (1.0f / length);
		// Uses the shrunk box throughout. Otherwise, seen from the margin between both boxes, it would hide half of the
		// world.
		const float reach = length - MARGIN;
		axes[i] = direction * reach;
		const float along = Dot(m_Eye - center, direction);
		if (std::abs(along) > reach)
		{
			front[i] = along > 0.0f ? 1 : -1;
			const Vector3 outwards = direction * static_cast<float>(front[i]);
			volume.Add(outwards, center + outwards * reach);
			isFarEnough = isFarEnough || std::abs(along) > length + MIN_DISTANCE;
		}
	}
	if (!isFarEnough)
	{
		return;
	}
	for (std::size_t i = 0; i < 3; ++i)
	{
		const std::size_t next = (i + 1) % 3;
		const Vector3& edge = axes[(i + 2) % 3];
		for (const int side : {-1, 1})
		{
			for (const int nextSide : {-1, 1})
			{
				// The silhouette runs where a face that the camera sees meets one that it does not.
				if ((front[i] == side) == (front[next] == nextSide))
				{
					continue;
				}
				const Vector3 corner =
				    center + axes[i] * static_cast<float>(side) + axes[next] * static_cast<float>(nextSide);
				const Vector3 normal = Cross(corner - m_Eye, edge).Normalized();
				volume.Add(Dot(normal, center - m_Eye) > 0.0f ? normal * -1.0f : normal, m_Eye);
			}
		}
	}
	m_Volumes.push_back(volume);
}

bool OcclusionCuller::Hide(const Bounds& inBounds) const
{
	const Vector3& half = inBounds.HalfExtents;
	if (m_Volumes.empty() || Distance(inBounds.Center, m_Eye) - half.Length() < ALWAYS_SEEN)
	{
		return false;
	}
	return std::any_of(m_Volumes.begin(), m_Volumes.end(), [&](const OcclusionVolume& inVolume) {
		return std::all_of(
		    inVolume.Planes.begin(), inVolume.Planes.begin() + inVolume.Count, [&](const Plane& inPlane) {
			    const Vector3& n = inPlane.Normal;
			    const float reach = std::abs(n.X) * half.X + std::abs(n.Y) * half.Y + std::abs(n.Z) * half.Z;
			    return Dot(n, inBounds.Center) + reach < inPlane.Distance;
		    });
	});
}

} // namespace engine
