#pragma once

namespace engine
{

class BakedLight;

// Uploads the panoramas of a scene's reflection probes into one texture array, so that objects in different rooms can
// share a draw call.
class EnvironmentMaps
{
public:
	// Returns false and binds nothing if the scene has none.
	static bool Bind(const BakedLight& inLight);
};

} // namespace engine
