#pragma once

#include "engine/core/Task.h"
#include "game/backend/protocol/DataRecords.h"
#include "game/core/data/Json.h"
#include "game/defs/characters/ClassBuild.h"

#include <functional>
#include <optional>

struct UserDataResult;

// The player's statistics of all matches. Shown in the profile; lobby and attribution use them to see how much the
// player has played. Loaded with the player's data, and again whenever their profile opens.
struct ProfileStatistics
{
	static constexpr const char* PlayfabStatKey = "PlayerStats";

	bool m_AreLoaded = false; // for the open profile
	float m_Victories = 0.0f;
	float m_Defeats = 0.0f;
	float m_WinStreak = 0.0f;
	float m_CopWins = 0.0f;
	float m_HeisterWins = 0.0f;
	float m_Kills = 0.0f;
	float m_Deaths = 0.0f;
	float m_Headshots = 0.0f;
	float m_Assistances = 0.0f;
	float m_BestKillStreak = 0.0f;
	float m_RankedMatchesPlayed = 0.0f;
	float m_CasualMatchesPlayed = 0.0f;
	float m_RankedMatchesUnfinished = 0.0f;
	float m_CasualMatchesUnfinished = 0.0f;
	float m_TimePlayed = 0.0f; // seconds, as all times
	float m_EarnedSafes = 0.0f;
	float m_DrilledSafes = 0.0f;
	float m_JammedSafes = 0.0f;
	float m_FastestWonRound = 0.0f;
	float m_Accuracy = 0.0f; // per cent
	float m_Effectiveness = 0.0f;
	float m_FastestDrill = 0.0f;
	float m_FastestKill = 0.0f;
	float m_GrenadesThrown = 0.0f;

	std::string m_FavoriteHeister;
	std::string m_FavoriteCop;
	std::string m_FavoriteWeapon;
	std::string m_FavoriteAbility;
	std::optional<ClassBuild> m_FavoriteHeisterEquip;
	std::optional<ClassBuild> m_FavoriteCopEquip;

	static ProfileStatistics& Current();
	// Calls inOnResult only if the request succeeds.
	static engine::Task Ask(std::function<void(const UserDataResult&)> inOnResult);

	// The statistics among the player's data. Returns nullopt if the player has not played yet or a field is missing.
	static std::optional<Json> FindDocument(const OrderedMap<UserDataRecord>& inUserData);
	static bool CheckFields(const Json& inDocument);
	// Reads the numbers. The profile screen itself reads the favourites.
	void SetUpStats(const Json& inDocument);
};
