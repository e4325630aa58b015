#pragma once

namespace GameDefs
{

// The kind of character that a brain controls.
enum class EnemyType : int
{
	ZombieStandart = 1,
	ZombieChainSaw = 3,
	ZombieMinigun = 4,
	ZombieExplosive = 5,
	Cannibal = 7,
	DogFollow = 8,
	DogSmart = 9,
	DeltaSoldier = 11,
	DeltaSoldierStayBack = 12,
	Drone = 21,
	AndroidStandart = 22,
	AndroidNinja = 25,
	BossZombiePilot = 40,
	BossFleshReaver = 41,
	BossGoliath = 50,
	BossSuperSoldier = 51,
	TripMine = 52,
	Empty = 99 // decoration: bots ignore it and its death
};

} // namespace GameDefs
