#pragma once

#include "engine/animation/AnimationId.h"

#include <initializer_list>

namespace engine
{

// Returns the hash of a state's full path, from the names of its layer, its trees and itself.
constexpr int AnimationPathHash(std::initializer_list<std::string_view> inNames)
{
	std::uint32_t hash = FNV_START;
	for (const std::string_view name : inNames)
	{
		hash = ContinueFnv(hash, hash != FNV_START ? "." : "");
		hash = ContinueFnv(hash, name);
	}
	return static_cast<int>(hash != 0 ? hash : 1u);
}

} // namespace engine
