#pragma once

namespace SoundParticleTable
{

// What something is made of, for those who hit it. The blood ones are no surfaces but what comes out of bodies.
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
