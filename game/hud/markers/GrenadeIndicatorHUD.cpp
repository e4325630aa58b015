#include "game/hud/markers/GrenadeIndicatorHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/markers/MarkerLayout.h"

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<GrenadeIndicatorHUD> GRENADE_INDICATOR_HUD_REGISTRATION("GrenadeIndicatorHUD");

constexpr float HEIGHT_SHARE = 35.0f / 1024.0f; // height above the target, fraction of screen width

} // namespace

void GrenadeIndicatorHUD::Describe(engine::TypeDescription& outType)
{
	IndicatorHUDBase::Describe(outType);
	outType.Field("m_Root", &GrenadeIndicatorHUD::m_Root);
	outType.Field("m_RadiusOffset", &GrenadeIndicatorHUD::m_RadiusOffset);
	outType.Field("m_Image", &GrenadeIndicatorHUD::m_Image);
}

void GrenadeIndicatorHUD::HandleDestroyed()
{
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

void GrenadeIndicatorHUD::SetTarget(engine::SceneObject& inTarget, float inExplosionRadius,
                                    WeaponDefs::WeaponID inWeapon)
{
	SetTrackedTransform(&inTarget);
	m_ExplosionRadius = m_RadiusOffset + inExplosionRadius;
	StartTask(LoadPicture(inWeapon));
}

engine::Task GrenadeIndicatorHUD::LoadPicture(WeaponDefs::WeaponID inWeapon)
{
	m_IsLoading = true;
	co_await SpriteLoader::LoadThrowableSprite(m_Image, m_RequestHolder, std::string(engine::EnumName(inWeapon)));
	m_IsLoading = false;
}

void GrenadeIndicatorHUD::IconUpdate(const Vector3& inPosition, const engine::Camera& inCamera)
{
	const int distance = static_cast<int>(Distance(inPosition, inCamera.Holder().Position()));
	const bool isDangerous =
	    !PlayerGameData::IsCurrentClientDead() && static_cast<float>(distance) <= m_ExplosionRadius;
	m_Root->SetActive(isDangerous && !m_IsLoading);
	if (!isDangerous)
	{
		return;
	}
	const float height = static_cast<float>(engine::Screen::Width()) * HEIGHT_SHARE;
	const Vector2 alone = ClampScreenVector(WorldToScreen(inCamera, inPosition)) + Vector2{0.0f, height};
	const Vector2 place = MarkerLayout::PlaceOffScreenMarker(*this, alone);
	MoveToScreen(place);
	SetArrow(WorldToScreen(inCamera, TrackedTransform()->Position()) - Vector3{place.X, place.Y, 0.0f});
}

void GrenadeIndicatorHUD::SetArrow(const Vector3& inDirection)
{
	// Points behind the camera are projected to the opposite side.
	const float sign = inDirection.Z < 0.0f ? -1.0f : 1.0f;
	RotateArrow(Vector2{inDirection.X, inDirection.Y} * sign);
}
