#include "game/abilities/deployables/TripMineProjectile.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/weapons/explosives/ExplosiveObject.h"

#include <algorithm>

namespace
{

const engine::Registration<TripMineProjectile> TRIP_MINE_REGISTRATION("TripMineProjectile");

constexpr float ARMING_SECONDS = 1.5f;
constexpr float WATCHING_INTERVAL = 0.2f;
constexpr float EYE_HEIGHT = 0.1f;
constexpr float ABOVE_FEET = 0.1f; // metres: feet can be slightly below the ground
constexpr float PLAYER_RADIUS = 0.35f;
constexpr float MIN_NORMAL = 0.7f; // limits the lift on steep ground
constexpr float MAX_DROP = 20.0f;
constexpr float DARK_SECONDS = 1.0f;
constexpr float LIGHT_SECONDS = 0.5f;
constexpr engine::Color FRIENDLY{0.0f, 1.0f, 0.0f, 1.0f};
constexpr engine::Color HOSTILE{1.0f, 0.0f, 0.0f, 1.0f};

// All deployed mines that have not exploded yet.
std::vector<TripMineProjectile*> g_Mines;

} // namespace

void TripMineProjectile::Describe(engine::TypeDescription& outType)
{
	ProjectileBase::Describe(outType);
	outType.Field("m_Light", &TripMineProjectile::m_Light);
	outType.Field("m_LightFlareRenderer", &TripMineProjectile::m_LightFlareRenderer);
	outType.Field("m_AlarmBeep", &TripMineProjectile::m_AlarmBeep);
	outType.Field("m_Range", &TripMineProjectile::m_Range);
}

// --- Deployment ---

void TripMineProjectile::HandleCreated()
{
	ProjectileBase::HandleCreated();
	m_ObjectStatus = GetComponent<ObjectStatus>();
}

engine::Vector3 TripMineProjectile::PlaceBelow(const engine::Vector3& inFeet)
{
	const auto ground = engine::PhysicsWorld::Raycast(
	    {inFeet + engine::Vector3::Up() * ABOVE_FEET, -engine::Vector3::Up()}, MAX_DROP, Physics::Obstacles);
	if (!ground)
	{
		return inFeet;
	}
	// The collider of stairs is a slope, which lies below the front edges of the visible steps. The round end of a
	// player's capsule keeps the feet above it; a mine on the slope itself would be hidden.
	const float aboveSlope = PLAYER_RADIUS * (1.0f / std::max(ground->Normal.Y, MIN_NORMAL) - 1.0f);
	return ground->Point + engine::Vector3::Up() * aboveSlope;
}

void TripMineProjectile::SetFeatures(float inDamage, float inRange, float inSoundRange)
{
	m_Damage = inDamage;
	m_Range = inRange;
	SetSoundRange(inSoundRange);
}

void TripMineProjectile::SetSoundRange(float inMetres)
{
	if (m_AlarmBeep)
	{
		m_AlarmBeep->SetMaxDistance(std::max(m_AlarmBeep->MinDistance(), inMetres));
	}
}

void TripMineProjectile::SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide)
{
	ProjectileBase::SetOwner(inBrain, inSide);
	if (inBrain != nullptr)
	{
		m_Side = inBrain->GetID().Side;
	}
	SetLightColor(inSide);
}

void TripMineProjectile::SetLightColor(MultiplayerDefs::Side inSide)
{
	m_MultiplayerSide = inSide;
	UpdateLightColor();
}

void TripMineProjectile::UpdateLightColor()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const engine::Color& color =
	    player != nullptr && player->MultiplayerSide() == m_MultiplayerSide ? FRIENDLY : HOSTILE;
	if (m_Light)
	{
		m_Light->SetColor(color);
	}
	if (m_LightFlareRenderer && m_LightFlareRenderer->MaterialInstance() != nullptr)
	{
		m_LightFlareRenderer->MaterialInstance()->SetColor("_Color", color);
	}
}

void TripMineProjectile::HandleEnabled()
{
	ProjectileBase::HandleEnabled();
	g_Mines.push_back(this);
	const int id = ++m_MonitorTaskID;
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		Listen(mode->PropertyChanged, &TripMineProjectile::HandleModeChanged);
	}
	if (NetworkingUtilities::HasAuthority())
	{
		Listen(m_ObjectStatus->OnDestruction, &TripMineProjectile::HandleDestruction);
		StartTask(StartRangeMonitor(id));
	}
	StartTask(StartFlashing(id));
}

void TripMineProjectile::HandleDisabled()
{
	++m_MonitorTaskID;
	std::erase(g_Mines, this);
	ProjectileBase::HandleDisabled();
}

const TripMineProjectile* TripMineProjectile::FindFriendlyMine(TeamAIDefs::Side inSide, const engine::Vector3& inPlace,
                                                               float inMargin)
{
	const std::vector<TeamAIDefs::Side>& friends = TeamAIDefs::GetFriendliesOfSide(inSide);
	const TripMineProjectile* nearest = nullptr;
	float shortest = 0.0f;
	for (const TripMineProjectile* mine : g_Mines)
	{
		const float distance = engine::Distance(mine->Holder().Position(), inPlace);
		if (distance < mine->m_Range + inMargin && (nearest == nullptr || distance < shortest) &&
		    std::find(friends.begin(), friends.end(), mine->m_Side) != friends.end())
		{
			nearest = mine;
			shortest = distance;
		}
	}
	return nearest;
}

void TripMineProjectile::HandleModeChanged(const std::string& inProperty)
{
	if (inProperty == "GameState" && GameManager::CurrentGameMode()->IsShowingResults())
	{
		++m_MonitorTaskID;
	}
}

// --- Detection ---

engine::Task TripMineProjectile::StartRangeMonitor(int inTaskID)
{
	m_ObjectStatus->m_RemoveHPSPWhenDamaged = false;
	co_await engine::Seconds(ARMING_SECONDS);
	m_ObjectStatus->m_RemoveHPSPWhenDamaged = true;
	std::vector<DistanceInfo> near;
	while (inTaskID == m_MonitorTaskID)
	{
		co_await engine::Seconds(WATCHING_INTERVAL);
		const TeamAIManager* manager = TeamAIManager_Component::Instance();
		near.clear();
		if (manager != nullptr)
		{
			manager->GetMyEnemiesInRange(m_Side, Holder(), m_Range, near);
		}
		for (std::size_t i = 0; i < near.size() && inTaskID == m_MonitorTaskID; ++i)
		{
			const engine::Ref<HumanBrain> target = dynamic_cast<HumanBrain*>(near[i].Brain());
			if (target && near[i].Distance2() < m_Range * m_Range)
			{
				co_await CheckLineOfSight(target, inTaskID);
			}
		}
	}
}

// Checks the line of sight to the target's head, chest and feet, one per frame. Any of them triggers the mine.
engine::Task TripMineProjectile::CheckLineOfSight(engine::Ref<HumanBrain> inTarget, int inTaskID)
{
	for (int part = 0; part < 3 && inTarget && inTaskID == m_MonitorTaskID; ++part)
	{
		const BaseMemory& memory = inTarget->Memory();
		const engine::SceneObject* aim = part == 0   ? memory.GetCriticalShootAtTransform()
		                                 : part == 1 ? memory.GetShootAtTransform()
		                                             : memory.GetReferenceTransform();
		if (ExplosiveObject::CanSeeTarget(Holder().Position(), aim, part == 1 ? 0.0f : EYE_HEIGHT))
		{
			Trigger();
			co_return;
		}
		if (part < 2)
		{
			co_await engine::NextFrame();
		}
	}
}

void TripMineProjectile::Trigger()
{
	m_ObjectStatus->OnDestruction.Remove(this, &TripMineProjectile::HandleDestruction);
	ProjectileBase::Explode(true);
	ApplyDamage();
}

void TripMineProjectile::ApplyDamage()
{
	const ExplosionProperties explosion{.Radius = m_Range, .Damage = m_Damage};
	ExplosiveObject::DamageSurroundings(Owner(), Holder(), explosion, true, true, WeaponDefs::WeaponID::Tripmine);
}

void TripMineProjectile::Explode(int inTaskID, bool inIsSynchronized)
{
	if (!IsNonOwnerAndSynchronized() || inIsSynchronized)
	{
		// After its lifetime, the mine must not trigger any more.
		++m_MonitorTaskID;
		std::erase(g_Mines, this);
		m_ObjectStatus->OnDestruction.Remove(this, &TripMineProjectile::HandleDestruction);
		if (m_Light)
		{
			m_Light->Holder().SetActive(false);
		}
	}
	ProjectileBase::Explode(inTaskID, inIsSynchronized);
}

// --- Blinking ---

engine::Task TripMineProjectile::StartFlashing(int inTaskID)
{
	if (!m_Light)
	{
		co_return;
	}
	engine::SceneObject& light = m_Light->Holder();
	light.SetActive(false);
	while (inTaskID == m_MonitorTaskID && !NetworkingUtilities::IsServer())
	{
		co_await engine::Seconds(DARK_SECONDS);
		if (inTaskID != m_MonitorTaskID)
		{
			co_return;
		}
		// When the mine appeared, the local player may not have had a side yet, because they had just joined.
		UpdateLightColor();
		m_Light->Holder().SetActive(true);
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		if (player != nullptr && player->MultiplayerSide() != m_MultiplayerSide && m_AlarmBeep)
		{
			m_AlarmBeep->Play();
		}
		co_await engine::Seconds(LIGHT_SECONDS);
		m_Light->Holder().SetActive(false);
	}
}
