#pragma once

#include "game/characters/health/HitInfo.h"
#include "game/weapons/thirdperson/OneShotShooter3PV.h"
#include "game/weapons/thirdperson/QuickShotShooter3PV.h"

#include "tests/game/weapons/ShootingRange.h"

// Returns half a second of silence as a WAV file.
inline std::string SilentWave()
{
	constexpr int SAMPLES = 4000;
	const auto number = [](std::uint32_t inValue, int inBytes) {
		std::string bytes;
		for (int i = 0; i < inBytes; ++i)
		{
			bytes.push_back(static_cast<char>(inValue >> 8 * i & 0xff));
		}
		return bytes;
	};
	return "RIFF" + number(36 + 2 * SAMPLES, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
	       number(8000, 4) + number(16000, 4) + number(2, 2) + number(16, 2) + "data" + number(2 * SAMPLES, 4) +
	       std::string(2 * SAMPLES, '\0');
}

class ShooterTest : public ShootingRange
{
protected:
	// Creates a gun that is held by its owner.
	template <class Shooter>
	Shooter& PutGun(HumanStatus& inOwner, const std::string& inClassAndFields,
	                const std::string& inBullet = "<BulletWithEffect/>")
	{
		engine::Storage::Write("shot.wav", SilentWave());
		MakeTemplate("Shot", R"(<Object name="Shot">)" + inBullet + "</Object>");
		engine::SceneObject& gun =
		    *MakeTemplate("Gun" + std::to_string(++m_GunsMade),
		                  "<Object name=\"Gun\" position=\"0 1.2 0.3\"><" + inClassAndFields +
		                      R"( m_Bullet="Shot" m_MainAudioSource="." m_ShootSound="shot"/><AudioSource/>
	<Object name="Muzzle" position="0 0 0.4"><MuzzleFlash/></Object></Object>)")
		         .Instantiate(&inOwner.Holder());
		auto& shooter = *gun.GetComponent<Shooter>();
		shooter.SetupShooter(BrainOf(inOwner), nullptr);
		RunSeconds(0.1);
		return shooter;
	}

	int m_GunsMade = 0; // templates are cached by name

	int CountHits(HumanStatus& inVictim, ShooterBase3PV& inGun, double inSeconds)
	{
		int hits = 0;
		inVictim.OnDamageReceived.Add(
		    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
		inGun.BeginFire(*inVictim.Holder().Find("Chest"), ShooterComponent3PV::FireMode::Standart);
		RunSeconds(inSeconds);
		inGun.StopFire(ShooterComponent3PV::FireMode::Standart);
		RunSeconds(0.5);
		inVictim.OnDamageReceived.Clear();
		return hits;
	}
};
