#pragma once

#include "engine/core/ComponentType.h"

#include <numbers>
#include <string>
#include <string_view>
#include <vector>

// Miscellaneous helpers. Planes and camera projections are in Planes.h, searches for objects in Extensions.h.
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

// Weighted random choice of an index. Returns -1 if no weight is above 0.
int RandomIndex(const std::vector<float>& inWeights);

// Returns minutes, seconds and milliseconds: "01:15.250".
std::string FormatTime(float inSeconds);
// Logs the text after the game time.
void Log(std::string_view inText);

// Returns the component classes that derive from T, which may be an interface, but not T itself.
template <class T>
std::vector<const engine::ComponentType*> FindAllDerivedClassTypes()
{
	std::vector<const engine::ComponentType*> found;
	for (const engine::ComponentType* type : engine::ComponentType::All())
	{
		// Only an instance can tell what its class derives from.
		if (type->Class() != typeid(T) && dynamic_cast<const T*>(type->Make().get()) != nullptr)
		{
			found.push_back(type);
		}
	}
	return found;
}

// Identifies this installation. Created on first use and stored in the preferences.
std::string GetDeviceUniqueIdentifier();

} // namespace Utils
