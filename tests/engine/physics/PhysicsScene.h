#pragma once

#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "tests/support/Frames.h"

// Helpers to build small physics scenes.

inline engine::BoxCollider& AddBox(const std::string& inName, const engine::Vector3& inCenter,
                                   const engine::Vector3& inSize, int inLayer = 0)
{
	engine::SceneObject& object = engine::SceneObject::Create(inName);
	object.SetPosition(inCenter);
	object.SetLayer(inLayer);
	auto& box = object.AddComponent<engine::BoxCollider>();
	box.SetSize(inSize);
	return box;
}

inline engine::BoxCollider& AddFloor()
{
	return AddBox("Floor", {0.0f, -0.5f, 0.0f}, {100.0f, 1.0f, 100.0f});
}
