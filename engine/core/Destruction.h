#pragma once

namespace engine
{

class Component;
class SceneObject;

// What has been ordered to be destroyed, until the frame has time for it. For the layer alone.
class Destruction
{
public:
	static void Order(SceneObject& inObject);
	static void Order(Component& inComponent);
	static void OrderAfter(SceneObject& inObject, float inSeconds);

	// Also what the callbacks order meanwhile.
	static void CarryOut();
};

} // namespace engine
