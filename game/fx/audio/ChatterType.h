#pragma once

// Occasions on which a player's character says a voice line. The names are keys of the table of lines.
enum class ChatterType : int
{
	None = 0,
	PlayerSpawned = 1,
	StartGame = 2,
	UseDefenseAbilityA = 3,
	UseDefenseAbilityB = 4,
	UseOffenseAbilityA = 5,
	UseOffenseAbilityB = 6,
	Death = 7,
	WinMatch = 8,
	LooseMatch = 9,
	Respawn = 10,
	SafeOpen = 11,
	DrillStarted = 12,
	DrillJammed = 13,
	KillStreak = 14,
	ExtraTime = 15,
	OneMinLeft = 16,
	Perfect = 17,
	NoAmmo = 18,
	LaunchingGrenade = 19,
	AlmostDead = 20,
	Revenge = 21,
	CharacterSelection = 22,
	CopDown = 23,
	HeisterDown = 24,
	EnemyKilled = 25,
	UpgradeCharacter = 26,
	LegendaryCard = 27,
	WinRound = 28,
	LooseRound = 29
};
