#pragma once

#include "engine/maths/Shapes.h"

#include <array>
#include <vector>

namespace engine
{

class MeshRenderer;
class SceneObject;

// The walls, floors and other large boxes before the eye. What stands wholly behind one of them needs no drawing, which
// in a building is most of it.
class OcclusionCuller
{
public:
	void Begin(const Vector3& inEye);
	// Counts only if it is a solid box, and large from where the eye is.
	void AddCandidate(const MeshRenderer& inRenderer, const Bounds& inBounds);
	// After the last offer.
	void Finish();
	// The unit box of the object hides what is behind it, however small it is.
	void AddBox(const SceneObject& inObject);
	bool Hide(const Bounds& inBounds) const;

private:
	struct Plane
	{
		Vector3 Normal; // out of the hidden space
		float Distance = 0.0f;
	};
	struct Candidate
	{
		const MeshRenderer* Renderer;
		float Size;
	};
	// The space behind a box: the fronts that the eye sees, and the planes through the eye and the box's outline.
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
