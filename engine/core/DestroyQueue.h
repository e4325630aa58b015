#pragma once

namespace engine
{

class Component;
class SceneObject;

// What has been ordered to be destroyed, until the frame has time for it. For the layer alone.
class DestroyQueue
{
public:
	static void Add(SceneObject& inObject);
	static void Add(Component& inComponent);
	static void AddDelayed(SceneObject& inObject, float inSeconds);

	// Also what the callbacks order meanwhile.
	static void Flush();
};

} // namespace engine
