#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/LoadoutBuildTables.h"
#include "game/defs/items/Rarity.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}
struct LoadoutData;
struct PlayerDataHolder;

// Creates the builds (loadouts) that players and bots take into a match.
class ClientInventory
{
public:
	using ClassBuilds = std::vector<ClassBuild>;

	static constexpr int NumberOfBuilds = 4; // per side

	// The heisters' builds at 0 to 3, the police's at 4 to 7. Loaded from the backend; without a valid response, all
	// players get the same default builds.
	static engine::Task GetClientData(engine::Ref<engine::Component> inOwner, std::string inPlayFabId,
	                                  std::shared_ptr<PlayerDataHolder> outData);
	static void SetFakeBuilds(ClassBuilds& outBuilds);
	static void ParseBuilds(ClassBuilds& outBuilds, const LoadoutBuildTables::Builds& inTable);
	// An unknown name ends the parsing; the remaining slots keep the ID 0.
	static void ParseBuild(const LoadoutBuildTables::ItemNames& inNames, ClassBuilds& outBuilds);
	// For a loadout stored on the backend. Without a mask the build is locked.
	static void ParseBuild(const LoadoutData& inLoadout, ClassBuilds& outBuilds);

	// Bots are made for players of at least this rank. Test matches without players set another value.
	static inline int LeastReferenceLevel = 1;
	// For testing: the primary weapon of all bots and of players without stored builds. If unset, each keeps their own.
	static inline std::optional<WeaponDefs::WeaponID> GunOfAll;
	// A random build for a bot, as good as the players of the match. Uses engine::Random.
	static ClassBuild GetRandomClassBuild(MultiplayerDefs::Side inSide);
	// Completely random builds, regardless of the players' rank and without levels.
	static ClassBuilds GenerateRandomClassBuilds(MultiplayerDefs::Side inSide, int inCount);

	// Limits the item levels in regular matches, for fairness.
	static void AssignCompetitionLevels(ClassBuild& outBuild);

	// --- Not called yet ---
	// The loadouts of all characters of the title, by side. Without a stored loadout only the character is set.
	static void PrepareOldLoadoutsData(std::vector<LoadoutData>& outHeisters, std::vector<LoadoutData>& outCops,
	                                   const std::vector<LoadoutData>& inLoadouts);

private:
	using Rarities = std::vector<Rarity>;

	// Replaces random items by the character's own, as far as the catalogue lists them.
	static void AssignLoadout(ClassBuild& outBuild, const Rarities& inAllowed);
	static WeaponDefs::WeaponID GetWeaponID(const std::vector<std::string>& inNames, const Rarities& inAllowed);
	static void AssignRandomLevels(ClassBuild& outBuild, int inReferenceLevel);
};
