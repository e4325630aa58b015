#pragma once

namespace engine
{

class BakedLight;

// Brings the panoramas of a scene's rooms to the graphics card, all in one texture, so that what stands in different
// rooms can be drawn in one call.
class EnvironmentMaps
{
public:
	// False, without a binding, when the scene has none.
	static bool Bind(const BakedLight& inLight);
};

} // namespace engine
