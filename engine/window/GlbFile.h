#pragma once

#include <string>

namespace engine
{

class Mesh;

// Models and their skins in binary glTF files, as the scripts in tools/art write them.
class GlbFile
{
public:
	// False, and one logged error with the file's name, when something is wrong with it; the mesh then stays as it is.
	static bool Read(const std::string& inFile, Mesh& outMesh);
};

} // namespace engine
