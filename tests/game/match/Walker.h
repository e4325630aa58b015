#pragma once

#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"

#include <cmath>

// A character that can walk through a level and opens its doors.
inline engine::SceneObject& MakeWalker(const engine::Vector3& inPosition)
{
	engine::SceneObject& walker = engine::SceneObject::Create("Walker");
	walker.SetLayer(9);
	walker.SetPosition(inPosition + engine::Vector3(0.0f, 0.05f, 0.0f));
	auto& capsule = walker.AddComponent<engine::CharacterController>();
	capsule.SetRadius(0.35f);
	capsule.SetHeight(1.9f);
	capsule.SetCenter({0.0f, 0.95f, 0.0f});
	// Sets off the triggers of the doors.
	engine::SceneObject& presence = engine::SceneObject::Create("Presence", &walker);
	presence.SetLayer(13);
	presence.AddComponent<engine::RigidBody>().SetKinematic(true);
	presence.AddComponent<engine::SphereCollider>().SetTrigger(true);
	return walker;
}

// Walks straight to the point at five metres per second. Returns false if something is in the way.
inline bool WalkTo(engine::SceneObject& outWalker, const engine::Vector3& inPoint)
{
	double left = engine::Distance(outWalker.Position(), inPoint) / 5.0 + 1.5;
	for (; left > 0.0; left -= 0.05)
	{
		engine::Vector3 way = inPoint - outWalker.Position();
		way.Y = 0.0f;
		if (way.Length() < 0.3f)
		{
			return std::abs(outWalker.Position().Y) < 0.3f;
		}
		outWalker.GetComponent<engine::CharacterController>()->SimpleMove(way.Normalized() * 5.0f);
		engine::Frame::Run(0.05);
	}
	return false;
}
