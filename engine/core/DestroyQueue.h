#pragma once

namespace engine
{

class Component;
class SceneObject;

// Deferred destruction of objects and components. Frame flushes the queue after the late updates and at the end of the
// frame. Use SceneObject::Destroy and RemoveComponent instead.
class DestroyQueue
{
public:
	static void Add(SceneObject& inObject);
	static void Add(Component& inComponent);
	static void AddDelayed(SceneObject& inObject, float inSeconds);

	// Also destroys what the callbacks add meanwhile.
	static void Flush();
};

} // namespace engine
