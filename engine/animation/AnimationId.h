#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine
{

// FNV-1a hash, to be continued with the next part of a text.
constexpr std::uint32_t FNV_START = 2166136261u;
constexpr std::uint32_t ContinueFnv(std::uint32_t inHash, std::string_view inText)
{
	for (const char letter : inText)
	{
		inHash = (inHash ^ static_cast<unsigned char>(letter)) * 16777619u;
	}
	return inHash;
}

// FNV-1a hash that identifies an animator's parameter or state: the same for the same text on every machine and in
// every build, and never 0. A state's full path is "Layer.SubTree.State".
constexpr int AnimationHash(std::string_view inText)
{
	const std::uint32_t hash = ContinueFnv(FNV_START, inText);
	return static_cast<int>(hash != 0 ? hash : 1u);
}

// Lets a function take a name or its hash.
struct AnimationId
{
	constexpr AnimationId(int inHash) : Hash(inHash) {}
	constexpr AnimationId(const char* inName) : Hash(AnimationHash(inName)) {}
	constexpr AnimationId(std::string_view inName) : Hash(AnimationHash(inName)) {}
	AnimationId(const std::string& inName) : Hash(AnimationHash(inName)) {}

	int Hash;
};

} // namespace engine
