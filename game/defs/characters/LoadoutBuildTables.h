#pragma once

#include <array>
#include <string>

// Default loadouts, for players who haven't chosen any.
class LoadoutBuildTables
{
public:
	static constexpr int NumberOfBuilds = 4; // of each side
	static constexpr int NumberOfItemsPerBuild = 7;

	// Names of the IDs: character, mask, throwable, armour, primary and secondary weapon, ability.
	using ItemNames = std::array<std::string, NumberOfItemsPerBuild>;
	using Builds = std::array<ItemNames, NumberOfBuilds>;

	static const Builds HEISTER_BUILDS;
	static const Builds ENFORCER_BUILDS;
	static const Builds HEISTER_BUILDS_TUTORIAL;
	static const Builds ENFORCER_BUILDS_TUTORIAL;
};
