/*
 * Drives four small HUD elements that read shared game state and change images to match. The
 * connection lights poll at a fixed interval and the crosshair group is checked on every update,
 * while the hit markers react to an event. Hit markers and the side icon depend on objects that
 * may not exist yet, so their tasks wait frame by frame until the instance appears and only then
 * subscribe or read from it.
 */
#include "game/hud/status/SmallWidgetsHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/server/diagnostics/ClientConnectionWatchdog.h"
#include "game/weapons/bullets/BulletHitManager.h"

namespace
{

const engine::Registration<NetworkIndicatorHUD> NETWORK_INDICATOR_REGISTRATION("NetworkIndicatorHUD");
const engine::Registration<BulletHitHUD> BULLET_HIT_REGISTRATION("BulletHitHUD");
const engine::Registration<OnlyInPlayHUD> ONLY_IN_PLAY_REGISTRATION("OnlyInPlayHUD");
const engine::Registration<AvatarHUD> AVATAR_REGISTRATION("AvatarHUD");

constexpr float SECONDS_BETWEEN_CHECKS = 0.5f;
constexpr engine::Color FLOWS{1.0f, 1.0f, 1.0f, 0.5f};
constexpr engine::Color STANDS_STILL{1.0f, 0.0f, 0.0f, 1.0f};

// The pellets of one shot count as one hit. Hits that follow each other quickly get the shorter marker for bursts.
constexpr double SAME_HIT_SECONDS = 0.05;
constexpr double CONTINUOUS_SECONDS = 0.5;

// Also knows heavy units and characters that no player can choose.
MultiplayerDefs::Side SideOf(PlayerDefs::PlayerCharacter inCharacter)
{
	using PlayerDefs::PlayerCharacter;
	// An unknown character counts as red, so the avatar still gets an icon. Values that are not
	// listed give NoSide, which ShowCharacter takes as a reason to change nothing.
	switch (inCharacter)
	{
	case PlayerCharacter::Unknown:
	case PlayerCharacter::Marlow:
	case PlayerCharacter::Rigby:
	case PlayerCharacter::Kessel:
	case PlayerCharacter::Penrose:
	case PlayerCharacter::Corwyn:
		return MultiplayerDefs::Side::SideRed;
	case PlayerCharacter::NoraVance:
	case PlayerCharacter::OwenTrask:
	case PlayerCharacter::LuciaMarr:
	case PlayerCharacter::VictorHale:
	case PlayerCharacter::Bulldozer:
	case PlayerCharacter::Gravebreaker:
		return MultiplayerDefs::Side::SideBlue;
	default:
		return MultiplayerDefs::Side::NoSide;
	}
}

} // namespace

// --- Connection ---

void NetworkIndicatorHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Incoming", &NetworkIndicatorHUD::m_Incoming);
	outType.Field("m_Outgoing", &NetworkIndicatorHUD::m_Outgoing);
	outType.Field("m_BadConnection", &NetworkIndicatorHUD::m_BadConnection);
}

engine::Task NetworkIndicatorHUD::Watch()
{
	// Hidden up front, because the loop does not touch the warning until a watchdog exists.
	m_BadConnection->Holder().SetActive(false);
	while (IsEnabled())
	{
		// Without a watchdog the lights keep their last colours, and the next check tries again.
		if (const ClientConnectionWatchdog* watchdog = ClientConnectionWatchdog::Instance())
		{
			const bool isReceiving = watchdog->IsConnectionIngcomingOk();
			m_Incoming->SetColor(isReceiving ? FLOWS : STANDS_STILL);
			m_Outgoing->SetColor(watchdog->IsConnectionOutgoingOk() ? FLOWS : STANDS_STILL);
			// The warning follows incoming traffic alone. If only sending stalls, the outgoing
			// light turns red and the warning stays hidden.
			m_BadConnection->Holder().SetActive(!isReceiving);
		}
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
	}
}

// --- Hit markers ---

void BulletHitHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Hit", &BulletHitHUD::m_Hit);
	outType.Field("m_ContinuousHit", &BulletHitHUD::m_ContinuousHit);
	outType.Field("m_CriticalHit", &BulletHitHUD::m_CriticalHit);
}

engine::Task BulletHitHUD::WaitForManager()
{
	while (BulletHitManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	BulletHitManager::Instance()->OnBulletHit.Add(this, &BulletHitHUD::OnBulletHit);
}

void BulletHitHUD::OnBulletHit(WeaponDefs::WeaponID, bool inIsCritical)
{
	// The gap is measured from the last marker shown, not from the last hit. With hits at 10.00,
	// 10.04 and 10.06 seconds, the second is dropped without moving the time stamp, so the third
	// has a gap of 0.06 and shows the burst marker.
	const double gap = engine::Time::Now() - m_TimeStamp;
	if (gap < SAME_HIT_SECONDS)
	{
		return;
	}
	// A critical hit takes precedence over the burst marker, however short the gap is.
	ScreenEffect& effect = inIsCritical ? *m_CriticalHit : gap < CONTINUOUS_SECONDS ? *m_ContinuousHit : *m_Hit;
	effect.Play();
	m_TimeStamp = engine::Time::Now();
}

// --- Visibility in the first-person view ---

void OnlyInPlayHUD::HandleUpdate()
{
	const bool isSeen = !ElementNamesHUD::IsSelectingCharacter() && !PlayerGameData::IsCurrentClientDead() &&
	                    CameraProfileManagerBase::IsPlayersView();
	// Only the alpha changes. The object stays active, so a later update can show it again.
	GetComponent<engine::CanvasGroup>()->SetAlpha(isSeen ? 1.0f : 0.0f);
}

// --- Side ---

void AvatarHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("LifeCircle", &AvatarHUD::LifeCircle);
	outType.Field("HeisterIcon", &AvatarHUD::HeisterIcon);
	outType.Field("CopIcon", &AvatarHUD::CopIcon);
}

engine::Task AvatarHUD::ShowCharacter()
{
	while (PlayerData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
	const MultiplayerDefs::Side side = SideOf(PlayerData::CurrentClient()->CurrentCharacter());
	// Leaves icons and circle as they were set up, since there is no side to show.
	if (side == MultiplayerDefs::Side::NoSide)
	{
		co_return;
	}
	const bool isPolice = side == MultiplayerDefs::Side::SideBlue;
	HeisterIcon->Holder().SetActive(!isPolice);
	CopIcon->Holder().SetActive(isPolice);
	LifeCircle->SetColor(isPolice ? ColorDefs::CopBlue : ColorDefs::HeisterRed);
}
