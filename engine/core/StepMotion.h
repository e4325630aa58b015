#pragma once

#include "engine/maths/Quaternion.h"

namespace engine
{

class SceneObject;

// Smooths what moves in physics steps, which otherwise stands still in some frames on displays that show more than 60
// per second.
class StepMotion
{
public:
	// For bodies, which are rendered between their poses before and after the last step (interpolation). All code sees
	// the latest pose. Call `Track` before the step moves the object, and `EndMoves` once all have moved.
	static void Track(SceneObject& inObject);
	static void EndMoves();
	// For springs of the view, which must not lag: until the next step, the object moves on to the pose that this step
	// will probably set. Shots and markers follow it as well.
	static void Lead(SceneObject& inObject, const Vector3& inLocalPosition, const Quaternion& inLocalRotation);

	// Called by Frame. Shares are fractions of a step.
	static void BeginStep();
	static void MoveViews(float inShare); // 0: at the last step, 1: at the next one

	// While it exists, bodies have the poses to render. Their observers don't notice.
	class Rendering
	{
	public:
		explicit Rendering(float inShare); // 0: at the last step but one, 1: at the last one
		~Rendering();
		Rendering(const Rendering&) = delete;
		Rendering& operator=(const Rendering&) = delete;

	private:
		static void UpdatePoses(const SceneObject& inObject);
		static void HoldPoses(SceneObject& inObject);
	};
};

} // namespace engine
