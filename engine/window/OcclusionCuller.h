#pragma once

#include "engine/maths/Shapes.h"

#include <array>
#include <vector>

namespace engine
{

class MeshRenderer;
class SceneObject;

// Occlusion culling on the CPU: skips what is entirely hidden behind an occluder, a large opaque box, such as a wall or
// floor. In a building that is most of it.
class OcclusionCuller
{
public:
	void Begin(const Vector3& inEye);
	// Only opaque boxes that look large from the camera are used.
	void AddCandidate(const MeshRenderer& inRenderer, const Bounds& inBounds);
	// Call it after the last candidate.
	void Finish();
	// Adds the object's unit box as an occluder, however small it looks.
	void AddBox(const SceneObject& inObject);
	bool Hide(const Bounds& inBounds) const;

private:
	struct Plane
	{
		Vector3 Normal; // points away from the occluded volume
		float Distance = 0.0f;
	};
	struct Candidate
	{
		const MeshRenderer* Renderer;
		float Size;
	};
	// The space hidden by a box: bounded by the faces that the camera sees, and by the planes through the camera and
	// the box's silhouette.
	struct OcclusionVolume
	{
		std::array<Plane, 9> Planes;
		std::size_t Count = 0;

		void Add(const Vector3& inNormal, const Vector3& inPoint);
	};

	Vector3 m_Eye;
	std::vector<Candidate> m_Candidates;
	std::vector<OcclusionVolume> m_Volumes;
};

} // namespace engine
