#pragma once

#include "engine/core/Frame.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"

#include <cmath>

// What the physics tests build their little worlds from.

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

// Frames as a server has them.
inline void RunSeconds(double inSeconds)
{
	const long frames = std::lround(inSeconds / engine::Time::SERVER_FRAME);
	for (long i = 0; i < frames; ++i)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
}
