#include "game/hud/markers/DamageIndicatorHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <cmath>
#include <numbers>

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<DamageIndicatorHUD> DAMAGE_INDICATOR_HUD_REGISTRATION("DamageIndicatorHUD");

constexpr float SPRING_SHARE = 15.0f / 256.0f; // fraction of the screen width
constexpr double SECONDS_ASIDE = 0.8;
constexpr double SECONDS_UP = 1.0;
constexpr double SECONDS_BEFORE_FADING = 0.5;
constexpr float FADE_PER_SECOND = 3.0f;

struct DamageLook
{
	engine::Color Color;
	float FontSize;
};
constexpr DamageLook SMALL{{1.0f, 1.0f, 1.0f, 1.0f}, 46.0f};
constexpr DamageLook MIDDLE{ColorDefs::HUDYellow, 66.0f};
constexpr DamageLook LARGE{ColorDefs::HeisterRed, 86.0f};

Vector2 InUnitCircle()
{
	const float angle = engine::Random::Range(0.0f, 2.0f * std::numbers::pi_v<float>);
	const float distance = std::sqrt(engine::Random::Value());
	return Vector2{std::cos(angle), std::sin(angle)} * distance;
}

} // namespace

void DamageIndicatorHUD::Describe(engine::TypeDescription& outType)
{
	IndicatorHUDBase::Describe(outType);
	outType.Field("m_Root", &DamageIndicatorHUD::m_Root);
	outType.Field("m_DamageText", &DamageIndicatorHUD::m_DamageText);
}

void DamageIndicatorHUD::HandleDisabled()
{
	engine::Tween::StopAll(*this);
	Deactivate(true);
}

void DamageIndicatorHUD::SetTarget(engine::SceneObject& inTarget, const Vector3& inHitPoint, float inDamage,
                                   const Vector3& inNormal, const Vector3& inOffset)
{
	SetTrackedTransform(&inTarget);
	m_OriginalPosition = inHitPoint;
	m_DamageText->SetText(std::to_string(static_cast<int>(inDamage)));
	SetOffset(inOffset);
	SetDamageTextFont(inDamage);
	if (!Holder().IsActive())
	{
		// The whole HUD is hidden.
		Deactivate(true);
		return;
	}
	MoveIcon(inNormal);
	StartTask(FadeIcon());
}

void DamageIndicatorHUD::SetDamageTextFont(float inDamage)
{
	const auto& settings = PfGameData::GameSettings;
	const DamageLook& look = inDamage < settings.DamageLess ? SMALL : inDamage > settings.DamageMore ? LARGE : MIDDLE;
	m_DamageText->SetColor(look.Color);
	m_DamageText->SetFontSize(look.FontSize);
}

void DamageIndicatorHUD::MoveIcon(const Vector3& inNormal)
{
	m_DynamicOffsetX = 0.0f;
	m_DynamicOffsetY = 0.0f;
	// Not known earlier: the settings limit the resolution after the HUD was created.
	const float distance = ScreenSize().X * SPRING_SHARE;
	m_RandomCircleOffset = InUnitCircle() * (distance * 0.5f);
	// To the side that the surface faces.
	float aside = distance;
	if (const engine::Camera* camera = CameraProfileManagerBase::PlayerCamera())
	{
		const Vector3 target = TrackedTransform()->Position();
		const float way = WorldToScreen(*camera, target + inNormal).X - WorldToScreen(*camera, target).X;
		aside = way < 0.0f ? -distance : distance;
	}
	engine::Tween::Number(0.0f, aside, SECONDS_ASIDE, [this](float inValue) { m_DynamicOffsetX = inValue; })
	    .SetEase(engine::Ease::QuadOut)
	    .SetTarget(*this);
	engine::Tween::Number(0.0f, distance, SECONDS_UP, [this](float inValue) { m_DynamicOffsetY = inValue; })
	    .SetEase(engine::Ease::BackOut)
	    .SetTarget(*this);
}

engine::Task DamageIndicatorHUD::FadeIcon()
{
	co_await engine::Seconds(SECONDS_BEFORE_FADING);
	while (m_DamageText->Alpha() > 0.0f)
	{
		m_DamageText->SetAlpha(m_DamageText->Alpha() - FADE_PER_SECOND * engine::Time::Delta());
		co_await engine::NextFrame();
	}
	Deactivate(true);
}

void DamageIndicatorHUD::IconUpdate(const Vector3&, const engine::Camera& inCamera)
{
	const Vector3 hit = WorldToScreen(inCamera, m_OriginalPosition);
	m_Root->SetActive(hit.Z > 0.0f);
	MoveToScreen(Vector2{hit.X + m_DynamicOffsetX, hit.Y + m_DynamicOffsetY} + m_RandomCircleOffset);
}
