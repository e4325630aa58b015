#pragma once

#include "engine/core/Task.h"
#include "engine/core/Template.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/menus/profile/PlayerProfileStat.h"

#include <map>
#include <vector>

struct LoadoutData;

namespace MultiplayerDefs
{
enum class Side : int;
}

// Loads the player's statistics whenever it is enabled, and lists them. The other widgets of the profile wait for it,
// so it must be enabled whenever they are.
class PlayerProfileStatsGrid final : public engine::Component
{
public:
	using StatValueKind = PlayerProfileStat::StatValueKind;
	// Number of uses by item ID.
	using UseCounts = std::map<int, int>;

	struct StatHolder
	{
		std::string m_NameKey;
		float m_FloatValue = 0.0f;
		StatValueKind m_StatValueKind = StatValueKind::Raw;
		engine::Color m_Color;
		std::string m_AsSideKey;
		std::string m_StringValue;
	};

	struct WinRating
	{
		float Rating; // 0.5 to 1; 0 without wins
		engine::Color Color;
		const char* SideKey;
	};
	// With equal wins it is the heisters.
	static WinRating ComputeWinRating(float inCopWins, float inHeisterWins);

	void HandleCreated() override { FillStandardBuilds(); }
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	struct FavoriteWeapons
	{
		WeaponDefs::WeaponID Primary;
		WeaponDefs::WeaponID Secondary;
		WeaponDefs::WeaponID Throwable;
	};
	template <class Id>
	struct OfSides
	{
		Id Heister;
		Id Cop;
	};

	engine::Task LoadDataFromPlayFab();
	void ProcessResult(const UserDataResult& inResult);
	void PrepareStatHolders();
	void FillGrid();
	void ClearGrid();

	// --- The player's favourites; without statistics, those of the default builds ---
	void FillStandardBuilds();
	static void ConvertBuildDataIntoLoadoutData(std::vector<LoadoutData>& outHeisters,
	                                            std::vector<LoadoutData>& outCops);
	void SetUpFavorites(const Json& inDocument);
	FavoriteWeapons SetUpFavoriteWeapons(const UseCounts& inCounts) const;
	OfSides<ArmorDefs::ArmorID> SetUpFavoriteArmors(const UseCounts& inCounts) const;
	OfSides<PlayerDefs::PlayerCharacter> SetUpFavoriteCharacters(const UseCounts& inCounts) const;
	AbilityType SetUpFavoriteAbility(const UseCounts& inCounts, MultiplayerDefs::Side inSide) const;
	static void SumDictionaries(const UseCounts& inSource, UseCounts& ioTarget);
	static void SetUpLevels(ClassBuild& outBuild);
	static void SetUpLevel(ClassBuild& outBuild, std::string_view inItemName, ClassBuild::LevelIndices inSlot);

	engine::Ref<engine::SceneObject> m_ScrollContentTrans;
	engine::Template m_PlayerProfileStat;

	std::vector<StatHolder> m_StatHolders;
	std::vector<ClassBuild> m_StandardClassBuilds; // a heister's and a police officer's, or empty
};
