#include "apps/heist/Options.h"

#include "engine/core/EnumNames.h"
#include "engine/render/Window.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/server/lobby/ServerAddress.h"
#include "game/settings/options/VideoQualities.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

Options::Options(int inCount, char** inArguments)
{
	for (int i = 1; i < inCount; ++i)
	{
		const std::string word = inArguments[i];
		if (!word.starts_with("--") || word.size() == 2)
		{
			EndWithUsage("'" + word + "' is not an option");
		}
		const bool hasValue = i + 1 < inCount && std::string(inArguments[i + 1]).substr(0, 2) != "--";
		m_Values[word.substr(2)] = hasValue ? inArguments[++i] : "";
	}
}

std::string Options::Text(const std::string& inName, const std::string& inDefault) const
{
	const auto found = m_Values.find(inName);
	return found != m_Values.end() ? found->second : inDefault;
}

double Options::Number(const std::string& inName, double inDefault, double inMin, double inMax) const
{
	const auto found = m_Values.find(inName);
	if (found == m_Values.end())
	{
		return inDefault;
	}
	char* end = nullptr;
	const double number = std::strtod(found->second.c_str(), &end);
	const bool isWithin = number >= inMin && number <= inMax; // false for NaN
	if (end == found->second.c_str() || *end != '\0' || !isWithin)
	{
		char range[64];
		std::snprintf(range, sizeof(range), "%.15g to %.15g", inMin, inMax);
		EndWithUsage("--" + inName + " takes a number from " + range);
	}
	return number;
}

int Options::Port() const
{
	return static_cast<int>(Number("port", DEBUG_START_PORT, 0.0, 0xFFFF));
}

double Options::Speed() const
{
	return Number("speed", 1.0, 0.01, 1000.0);
}

std::optional<WeaponDefs::WeaponID> Options::Gun() const
{
	using WeaponDefs::WeaponSlot;
	if (!Has("weapon"))
	{
		return std::nullopt;
	}
	const auto gun = engine::EnumFromName<WeaponDefs::WeaponID>(Text("weapon"));
	const WeaponSlot slot = gun ? WeaponDefs::GetWeaponSlot(*gun) : WeaponSlot::None;
	if (slot != WeaponSlot::Big && slot != WeaponSlot::Small)
	{
		EndWithUsage("--weapon takes a gun, not '" + Text("weapon") + "'");
	}
	return gun;
}

std::optional<Settings::BasicVideoQuality> Options::Quality() const
{
	const auto quality = engine::EnumFromName<Settings::BasicVideoQuality>(Text("quality"));
	if (Has("quality") && !quality)
	{
		EndWithUsage("--quality: unknown quality '" + Text("quality") + "'");
	}
	return quality;
}

engine::WindowOptions Options::Window() const
{
	constexpr double SHAPE = 16.0 / 9.0;
	constexpr double LEAST = 64.0;
	constexpr double MOST = 8192.0;
	engine::WindowOptions window;
	if (HasSize())
	{
		const double width = Number("width", Number("height", 0.0, LEAST, MOST) * SHAPE, LEAST, MOST);
		window.Width = static_cast<int>(std::lround(width));
		window.Height = static_cast<int>(std::lround(Number("height", width / SHAPE, LEAST, MOST)));
	}
	return window;
}

std::string Secret(const char* inVariable)
{
	const char* value = std::getenv(inVariable);
	return value != nullptr ? value : "";
}

void Options::RejectUnknownOptions(std::initializer_list<const char*> inKnown) const
{
	for (const auto& [name, value] : m_Values)
	{
		if (std::find(inKnown.begin(), inKnown.end(), name) == inKnown.end())
		{
			EndWithUsage("--" + name + " is not an option here");
		}
	}
}
