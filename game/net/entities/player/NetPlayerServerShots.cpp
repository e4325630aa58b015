#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/player/CheatWatcher.h"
#include "game/net/entities/player/NetPlayerServer.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/entities/player/RewindLimit.h"
#include "game/net/schema/CombatEvents.h"
#include "game/player/shooters/FirearmShooters.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/roster/ClientInfo.h"

#include <algorithm>

using engine::Vector3;

// Handling of the shots that clients report: the server checks them and fires the authoritative bullets, with lag
// compensation.

namespace
{

// In seconds. Shots of a weapon that was put away arrive within this time.
constexpr double MAX_SHOT_DELAY = 2.0;
constexpr int MAX_WAITING_SHOTS = 40;
// How far from the server's body a shot may begin: as far as the client may be off, plus an arm's length.
constexpr float FARTHEST_MUZZLE2 = 5.0f * 5.0f;
constexpr float MIN_DIRECTION2 = 0.25f;
// Long enough for the next state, even if the trigger was only tapped.
constexpr double SHOT_SHOWN_SECONDS = 0.1;
// After 0.07 to 0.1 s the sound of an automatic gun starts again, and one shot would be heard as two.
constexpr double AUTOMATIC_SHOT_SHOWN_SECONDS = 0.05;
// In frames of the client, between its own shot and that of the server's gun.
constexpr int MAX_FRAMES_APART = 2;

bool IsAutomatic(const WeaponController& inWeapon)
{
	return dynamic_cast<const QuickShotShooter*>(inWeapon.Shooter()) != nullptr;
}

} // namespace

ClientInfo NetPlayerServer::ClampClaimedFrame(int inNamed, float inOffset) const
{
	const engine::Connection* client = Entity().Controller();
	const int oldest = OldestRewindFrame(FrameSource::Shot, client != nullptr ? client->Ping() : 0.0);
	const int newest = engine::Network::ServerFrame();
	const int frame = std::clamp(inNamed, oldest, newest);
	const auto earliest = static_cast<float>(oldest - frame);
	return {frame, std::clamp(inOffset, earliest, static_cast<float>(newest - frame))};
}

// Whether the shot has a direction and begins near the shooter.
bool NetPlayerServer::IsPlausible(const CreateBulletEvent& inEvent) const
{
	return inEvent.Direction().SquaredLength() > MIN_DIRECTION2 &&
	       (inEvent.Position() - Body().Root->Position()).SquaredLength() < FARTHEST_MUZZLE2;
}

void NetPlayerServer::HandleBulletEvent(CreateBulletEvent& inEvent)
{
	if (!Body().Status->IsDeath() && m_WaitingShots < MAX_WAITING_SHOTS && IsPlausible(inEvent))
	{
		m_Owner.StartTask(WaitForChangingWeapon(inEvent.Position(), inEvent.Direction(), inEvent.Frame(),
		                                        ClampClaimedFrame(inEvent.Frame(), inEvent.FrameOffset())));
	}
}

bool NetPlayerServer::CanHaveFired(WeaponDefs::WeaponID inWeapon) const
{
	const bool isLate = inWeapon != m_CommandedWeapon && engine::Time::Now() > m_CommandedTimeStamp + MAX_SHOT_DELAY;
	return !isLate && Body().Weapon.WeaponController() != nullptr &&
	       WeaponDefs::GetWeaponClass(inWeapon) != WeaponDefs::WeaponClass::Explosive;
}

// The weapon that the client held in that frame. After packet loss, a shot can arrive later than the command that names
// the next weapon.
WeaponDefs::WeaponID NetPlayerServer::WeaponOfClient(int inFrame) const
{
	if (m_CommandedGuns.empty())
	{
		return Body().Weapon.WeaponController()->m_WeaponID;
	}
	const auto isDrawn = [inFrame](const CommandedWeapon& inGun) { return inFrame >= inGun.Frame + FRAMES_TO_FIRE; };
	const auto latest = std::find_if(m_CommandedGuns.rbegin(), m_CommandedGuns.rend(), isDrawn);
	return latest != m_CommandedGuns.rend() ? latest->Weapon : m_CommandedGuns.front().Weapon;
}

// Returns nullptr while the weapon is empty or being reloaded, or while the server's body is still changing to it.
WeaponController* NetPlayerServer::FindReadyWeapon(WeaponDefs::WeaponID inWeapon) const
{
	// Players carry the gun of their ability all the time, but it fires only while the ability has put it into their
	// hands.
	const bool isPutAway =
	    inWeapon != m_CommandedWeapon && WeaponDefs::GetWeaponClass(inWeapon) != WeaponDefs::WeaponClass::Ability;
	WeaponController* weapon =
	    isPutAway ? Body().Selector->FindWeaponController(inWeapon) : Body().Weapon.WeaponController();
	const bool isThere =
	    weapon != nullptr && weapon->m_WeaponID == inWeapon && (isPutAway || !Body().Selector->IsChangingWeapon());
	return isThere && weapon->WeaponItem() != nullptr && weapon->WeaponItem()->AmmoCount() > 0 &&
	               engine::Time::Now() >= Body().Weapon.ReloadEnd(inWeapon)
	           ? weapon
	           : nullptr;
}

engine::Task NetPlayerServer::WaitForChangingWeapon(Vector3 inPosition, Vector3 inDirection, int inFrame,
                                                    ClientInfo inSeen)
{
	const double arrival = engine::Time::Now();
	bool isSeen = false;
	const auto canWait = [&] {
		isSeen = isSeen || NetStateUtils::IsShotOriginVisible(*Body().GameData, inPosition);
		return !Body().Status->IsDeath() &&
		       engine::Time::Now() < arrival + (isSeen ? MAX_WAIT : NetStateUtils::MAX_BODY_DELAY);
	};
	++m_WaitingShots;
	// Weapons load frame by frame, so a joining client with a higher frame rate than the server is armed first.
	while (m_CommandedGuns.empty() && canWait())
	{
		co_await engine::NextFrame();
	}
	const bool isArmed = !m_CommandedGuns.empty();
	const WeaponDefs::WeaponID firedBy = isArmed ? WeaponOfClient(inFrame) : WeaponDefs::WeaponID::Hands;
	const bool isValid = isArmed && CanHaveFired(firedBy);
	while (isValid && canWait() && !(isSeen && FindReadyWeapon(firedBy) != nullptr))
	{
		co_await engine::NextFrame();
	}
	--m_WaitingShots;
	WeaponController* weapon = isValid && isSeen ? FindReadyWeapon(firedBy) : nullptr;
	if (weapon == nullptr || Body().Status->IsDeath() ||
	    !m_FireCheatWatcher->IsEventValid({{inFrame}, weapon->WeaponItem()}))
	{
		co_return;
	}
	RelayBullet(inPosition, inDirection, inFrame);
	// Lag compensation: the moment that the shooter saw when firing, not that of the latest command.
	const std::shared_ptr<ClientInfo>& client = Body().GameData->ClientInfo();
	const ClientInfo latest = std::exchange(*client, inSeen);
	weapon->CreateBullet(inPosition, inDirection);
	*client = latest;
	ShowLastRound(*weapon, inFrame);
}

void NetPlayerServer::RelayBullet(const Vector3& inPosition, const Vector3& inDirection, int inFrame) const
{
	const auto shot = CreateBulletEvent::Create(engine::EventTargets::Others);
	shot->SetSource(&Entity());
	shot->SetPosition(inPosition);
	shot->SetDirection(inDirection);
	shot->SetFrame(inFrame);
	// Excludes the shooter from the receivers: their client has already shown the shot.
	shot->SetRaisedBy(Entity().Controller());
	engine::Network::Send(shot);
}

// --- Effects for the other clients ---

void NetPlayerServer::HandleIsShooting(bool inIsShooting)
{
	const WeaponController* weapon = Body().Weapon.WeaponController();
	if (weapon == nullptr)
	{
		return;
	}
	if (inIsShooting)
	{
		ShowShot(*weapon);
	}
	// A burst lasts until the trigger is released.
	if (inIsShooting || IsAutomatic(*weapon))
	{
		m_ShownShot.Frame = m_CommandedFrame;
	}
}

void NetPlayerServer::ShowShot(const WeaponController& inWeapon)
{
	m_ShownShot.Weapon = inWeapon.m_WeaponID;
	m_ShownShot.End = engine::Time::Now() + (IsAutomatic(inWeapon) ? AUTOMATIC_SHOT_SHOWN_SECONDS : SHOT_SHOWN_SECONDS);
}

// A client's bullet arrives some frames before the command that lets the server's gun fire as well. After the last
// round that gun is empty, and the other players would not hear the shot.
void NetPlayerServer::ShowLastRound(const WeaponController& inWeapon, int inFrame)
{
	// If the bullet was delayed by packet loss, the server's gun has fired first.
	const bool hasFired = inFrame <= m_ShownShot.Frame + MAX_FRAMES_APART;
	if (inWeapon.WeaponItem()->AmmoCount() > 0 || &inWeapon != Body().Weapon.WeaponController() || hasFired)
	{
		return;
	}
	ShowShot(inWeapon);
	if (const auto* gun = dynamic_cast<const FirearmShooter*>(inWeapon.Shooter()))
	{
		gun->ReportShot();
	}
}

bool NetPlayerServer::IsShotShown() const
{
	const WeaponController* weapon = Body().Weapon.WeaponController();
	return Body().GameData->IsShooting() ||
	       (weapon != nullptr && weapon->m_WeaponID == m_ShownShot.Weapon && engine::Time::Now() < m_ShownShot.End);
}
