/*
 * Fills the four default loadout tables: normal and tutorial builds for heisters and for
 * enforcers. Cells are plain names identified only by their column, so a swapped pair still
 * compiles. A row that is too short also compiles and leaves empty strings at its end.
 */
#include "game/defs/characters/LoadoutBuildTables.h"

namespace
{

using ItemNames = LoadoutBuildTables::ItemNames;

// The tutorial rows must stay above the tables that copy them, because initializers in one file
// run in order of definition.
const ItemNames HEISTER_TUTORIAL = {"Marlow", "Marlow", "FragGrenade", "NoArmour", "M16", "Sentinel44", "HealSelf"};
const ItemNames ENFORCER_TUTORIAL = {"NoraVance", "SwatGraveBreaker", "FragGrenade", "NoArmour",
                                     "M16",       "Sentinel44",       "Bulldozer"};

} // namespace

// clang-format off
const LoadoutBuildTables::Builds LoadoutBuildTables::HEISTER_BUILDS = {{
	{"Marlow",  "Marlow",  "FragGrenade",   "CombinedTacticalVest",         "Selenko",    "Emblem38",   "HealSelf"},
	{"Penrose", "Penrose", "FlashGrenade",  "CombinedTacticalVest",         "Morrow55",   "Sentinel44", "HealSelf"},
	{"Kessel",  "Kessel",  "FragGrenade",   "FlakJacket",                   "Volkov10G",  "Vesper11",   "SentryGun"},
	{"Rigby",   "Rigby",   "ThrowingKnife", "ImprovedCombinedTacticalVest", "Drummond60", "Rage",       "TripMine"},
}};

// Character and mask names differ on this side, whereas each heister row repeats one name.
const LoadoutBuildTables::Builds LoadoutBuildTables::ENFORCER_BUILDS = {{
	{"NoraVance",  "SwatGraveBreaker", "FragGrenade",  "ImprovedCombinedTacticalVest", "M16",        "Beretta",  "Bulldozer"},
	{"OwenTrask",  "SwatCrime",        "FlashGrenade", "LightweightBallisticVest",     "Kestrel77",  "Glock",    "Bulldozer"},
	{"LuciaMarr",  "SwatCalaveritas",  "FragGrenade",  "CombinedTacticalVest",         "Valverde10", "Vesper11", "SentryGun"},
	{"VictorHale", "SwatOrder",        "FragGrenade",  "CombinedTacticalVest",         "G36",        "Rage",     "TripMine"},
}};
// clang-format on

const LoadoutBuildTables::Builds LoadoutBuildTables::HEISTER_BUILDS_TUTORIAL = {
    {HEISTER_TUTORIAL, HEISTER_TUTORIAL, HEISTER_TUTORIAL, HEISTER_TUTORIAL}};
// Four copies of one row, so the build index makes no difference in the tutorial.
const LoadoutBuildTables::Builds LoadoutBuildTables::ENFORCER_BUILDS_TUTORIAL = {
    {ENFORCER_TUTORIAL, ENFORCER_TUTORIAL, ENFORCER_TUTORIAL, ENFORCER_TUTORIAL}};
