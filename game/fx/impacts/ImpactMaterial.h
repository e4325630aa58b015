#pragma once

namespace SoundParticleTable
{

// Surface type of a collider; selects the impact effect. The blood types are not surfaces but effects on bodies.
enum class Material : int
{
	Default = 1,
	Wood = 2,
	Metal = 3,
	Paper = 4,
	Bricks = 5,
	Glass = 6,
	Concrete = 7,
	Marble = 8,
	ForceField = 9,
	Flesh = 10,
	Mechanical = 11,
	MetalNoDecal = 12,
	Water = 20,
	BloodSlash = 30,
	BloodSpray = 31,
	BloodExplosion = 32
};

} // namespace SoundParticleTable
