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

// Makes the builds that players and bots take into a match.
class ClientInventory
{
public:
	using ClassBuilds = std::vector<ClassBuild>;

	static constexpr int NumberOfBuilds = 4; // of each side

	// The heisters' at 0 to 3, the police's at 4 to 7: those that the player has stored at the backend, or else the
	// same for everybody.
	static engine::Task GetClientData(engine::Ref<engine::Component> inOwner, std::string inPlayFabId,
	                                  std::shared_ptr<PlayerDataHolder> outData);
	static void SetFakeBuilds(ClassBuilds& outBuilds);
	static void ParseBuilds(ClassBuilds& outBuilds, const LoadoutBuildTables::Builds& inTable);
	// A name that nothing has ends the reading, and the rest keeps the id 0.
	static void ParseBuild(const LoadoutBuildTables::ItemNames& inNames, ClassBuilds& outBuilds);
	// The same with what the player has stored. Without a mask the build is locked.
	static void ParseBuild(const LoadoutData& inLoadout, ClassBuilds& outBuilds);

	// The builds of all characters that there are, by side. One without a stored build comes alone.
	static void PrepareOldLoadoutsData(std::vector<LoadoutData>& outHeisters, std::vector<LoadoutData>& outCops,
	                                   const std::vector<LoadoutData>& inLoadouts);

	// Bots are made for players of this rank at least. Matches without players, which only measure, set another.
	static inline int LeastReferenceLevel = 1;
	// The gun of all bots and of all players without stored builds, to try it. Without one each has his own.
	static inline std::optional<WeaponDefs::WeaponID> GunOfAll;
	// For a bot, as good as the players of the match. It draws from the game's generator.
	static ClassBuild GetRandomClassBuild(MultiplayerDefs::Side inSide);
	// Of anything, whatever the players are like, and without levels.
	static ClassBuilds GenerateRandomClassBuilds(MultiplayerDefs::Side inSide, int inCount);

	// In competitions nobody's items may be too good.
	static void AssignCompetitionLevels(ClassBuild& outBuild);

private:
	using Rarities = std::vector<Rarity>;

	// The character's own things instead of drawn ones, as far as the catalogue names them.
	static void AssignLoadout(ClassBuild& outBuild, const Rarities& inAllowed);
	static WeaponDefs::WeaponID GetWeaponID(const std::vector<std::string>& inNames, const Rarities& inAllowed);
	static void AssignRandomLevels(ClassBuild& outBuild, int inReferenceLevel);
};
