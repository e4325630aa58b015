#include "engine/core/StepMotion.h"

#include "engine/core/SceneObject.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace engine
{

namespace
{

constexpr float TELEPORT = 0.5f; // metres; network corrections are shorter

struct Pose
{
	Vector3 Position;
	Quaternion Rotation;
};

struct Motion
{
	Ref<SceneObject> Object;
	const SceneObject* Parent; // only to notice another one
	Pose From;
	Pose To;
	bool IsMoving = false; // between Track and EndMoves
};

struct WorldPose
{
	SceneObject* Object;
	Pose Placed;
	Vector3 Scale;
};

std::vector<Motion> g_Bodies;
std::vector<Motion> g_Views;

// While rendering.
std::vector<std::pair<SceneObject*, Pose>> g_LocalPoses;
std::vector<WorldPose> g_WorldPoses;

Pose LocalPose(const SceneObject& inObject)
{
	return {inObject.LocalPosition(), inObject.LocalRotation()};
}

Pose Blend(const Motion& inMotion, float inShare)
{
	return {Lerp(inMotion.From.Position, inMotion.To.Position, inShare),
	        Slerp(inMotion.From.Rotation, inMotion.To.Rotation, inShare)};
}

} // namespace

void StepMotion::Track(SceneObject& inObject)
{
	// Several pushes may move a character in the same step.
	const auto known = std::find_if(g_Bodies.begin(), g_Bodies.end(),
	                                [&](const Motion& inBody) { return inBody.Object == &inObject; });
	if (known != g_Bodies.end())
	{
		known->IsMoving = true;
		return;
	}
	g_Bodies.push_back({inObject, inObject.Parent(), LocalPose(inObject), {}, true});
}

void StepMotion::EndMoves()
{
	for (Motion& body : g_Bodies)
	{
		if (std::exchange(body.IsMoving, false) && body.Object)
		{
			body.To = LocalPose(*body.Object);
		}
	}
}

void StepMotion::Lead(SceneObject& inObject, const Vector3& inLocalPosition, const Quaternion& inLocalRotation)
{
	g_Views.push_back({inObject, nullptr, LocalPose(inObject), {inLocalPosition, inLocalRotation}});
}

void StepMotion::BeginStep()
{
	g_Bodies.clear();
	g_Views.clear();
}

void StepMotion::MoveViews(float inShare)
{
	for (const Motion& view : g_Views)
	{
		SceneObject* object = inShare > 0.0f ? view.Object.Get() : nullptr;
		const Pose pose = Blend(view, inShare);
		// Others may drive what this spring doesn't.
		if (object != nullptr && !(view.From.Position == view.To.Position))
		{
			object->SetLocalPosition(pose.Position);
		}
		if (object != nullptr && !(view.From.Rotation == view.To.Rotation))
		{
			object->SetLocalRotation(pose.Rotation);
		}
	}
}

// --- Rendering ---

StepMotion::Rendering::Rendering(float inShare)
{
	for (const Motion& body : g_Bodies)
	{
		SceneObject* object = inShare < 1.0f ? body.Object.Get() : nullptr;
		if (object != nullptr && object->IsActive() && object->Parent() == body.Parent &&
		    Distance(object->LocalPosition(), body.To.Position) < TELEPORT)
		{
			// Relative to its pose, which a network correction may have changed since the step.
			const Pose pose = Blend(body, inShare);
			const Pose now = LocalPose(*object);
			g_LocalPoses.push_back({object,
			                        {now.Position + pose.Position - body.To.Position,
			                         now.Rotation * body.To.Rotation.Inverse() * pose.Rotation}});
			UpdatePoses(*object);
		}
	}
	for (auto& [object, pose] : g_LocalPoses)
	{
		HoldPoses(*object);
		std::swap(object->m_LocalPosition, pose.Position);
		std::swap(object->m_LocalRotation, pose.Rotation);
	}
}

StepMotion::Rendering::~Rendering()
{
	for (const auto& [object, pose] : g_LocalPoses)
	{
		object->m_LocalPosition = pose.Position;
		object->m_LocalRotation = pose.Rotation;
	}
	for (const WorldPose& held : g_WorldPoses)
	{
		held.Object->m_Position = held.Placed.Position;
		held.Object->m_Rotation = held.Placed.Rotation;
		held.Object->m_WorldScale = held.Scale;
		held.Object->m_IsWorldPoseCurrent = true;
	}
	g_LocalPoses.clear();
	g_WorldPoses.clear();
}

// Afterwards, rendering evaluates no animation in the subtree.
void StepMotion::Rendering::UpdatePoses(const SceneObject& inObject)
{
	inObject.ComputeWorldPose();
	for (const SceneObject* child : inObject.m_Children)
	{
		UpdatePoses(*child);
	}
}

// Keeps the world poses of the subtree and marks them as outdated, unless a body above has done so.
void StepMotion::Rendering::HoldPoses(SceneObject& inObject)
{
	if (inObject.m_IsWorldPoseCurrent)
	{
		g_WorldPoses.push_back({&inObject, {inObject.m_Position, inObject.m_Rotation}, inObject.m_WorldScale});
		inObject.m_IsWorldPoseCurrent = false;
		for (SceneObject* child : inObject.m_Children)
		{
			HoldPoses(*child);
		}
	}
}

} // namespace engine
