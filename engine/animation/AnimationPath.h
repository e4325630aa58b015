#pragma once

#include "engine/animation/AnimationId.h"

#include <initializer_list>

namespace engine
{

// Returns the hash of a state's full path, from the names of its layer, its trees and itself.
constexpr int AnimationPathHash(std::initializer_list<std::string_view> inNames)
{
	std::string path;
	for (const std::string_view name : inNames)
	{
		path += path.empty() ? "" : ".";
		path += name;
	}
	return AnimationHash(path);
}

} // namespace engine
