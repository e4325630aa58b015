#pragma once

#include <string>

namespace engine
{

class Mesh;

// Loads binary glTF models with their skins, as the scripts in tools/art write them.
class GlbFile
{
public:
	// Returns false and logs an error with the file's name if the file is invalid; the mesh then stays unchanged.
	static bool Read(const std::string& inFile, Mesh& outMesh);
};

} // namespace engine
