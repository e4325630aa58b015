#pragma once

#include "engine/core/ComponentType.h"

#include <numbers>
#include <string>
#include <string_view>
#include <vector>

// Small things that many areas share. Planes and the view of the main camera are in Planes.h, searches over objects in
// Extensions.h.
namespace Utils
{

template <class Real>
constexpr Real Rad2Deg(Real inRadians)
{
	return inRadians * 180 / std::numbers::pi_v<Real>;
}
template <class Real>
constexpr Real Deg2Rad(Real inDegrees)
{
	return inDegrees * std::numbers::pi_v<Real> / 180;
}

// An index as likely as its weight; -1 when there is none with any.
int RandomIndex(const std::vector<float>& inWeights);

// Minutes, seconds, milliseconds: "01:15.250".
std::string FormatTime(float inSeconds);
// With the game's time in front.
void Log(std::string_view inText);

// The component classes that are a T, which may be an interface, but not T itself.
template <class T>
std::vector<const engine::ComponentType*> FindAllDerivedClassTypes()
{
	std::vector<const engine::ComponentType*> found;
	for (const engine::ComponentType* type : engine::ComponentType::All())
	{
		// Only an object can tell what its class derives from.
		if (type->Class() != typeid(T) && dynamic_cast<const T*>(type->Make().get()) != nullptr)
		{
			found.push_back(type);
		}
	}
	return found;
}

// Tells this installation from others; made when it is first asked for.
std::string GetDeviceUniqueIdentifier();

} // namespace Utils
