#pragma once

#include <array>
#include <string>

// What players take into a match who have chosen nothing else.
class LoadoutBuildTables
{
public:
	static constexpr int NumberOfBuilds = 4; // of each side
	static constexpr int NumberOfItemsPerBuild = 7;

	// Character, mask, throwable, armour, primary and secondary weapon, ability, by their ids' names.
	using ItemNames = std::array<std::string, NumberOfItemsPerBuild>;
	using Builds = std::array<ItemNames, NumberOfBuilds>;

	static const Builds HEISTER_BUILDS;
	static const Builds ENFORCER_BUILDS;
	static const Builds HEISTER_BUILDS_TUTORIAL;
	static const Builds ENFORCER_BUILDS_TUTORIAL;
};
