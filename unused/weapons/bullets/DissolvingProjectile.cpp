#include "unused/weapons/bullets/DissolvingProjectile.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

using SoundParticleTable::Material;

namespace
{

const engine::Registration<DissolvingProjectile> DISSOLVING_REGISTRATION("DissolvingProjectile");

constexpr float SECONDS_IN_FLESH = 4.0f;
constexpr float SECONDS_ELSEWHERE = 9.0f;
constexpr float DISSOLVED = 0.7f;

} // namespace

void DissolvingProjectile::HandleCreated()
{
	BulletWithEffect::HandleCreated();
	m_DissolveMaterial = m_Renderer ? m_Renderer->MaterialInstance() : nullptr;
}

void DissolvingProjectile::HandleEnabled()
{
	BulletWithRenderer::HandleEnabled();
	SetCutoff(0.0f);
}

engine::Task DissolvingProjectile::StartDestroyAction()
{
	const float pause = m_LastHitMaterial == Material::Flesh ? SECONDS_IN_FLESH : SECONDS_ELSEWHERE;
	co_await engine::Seconds(pause);
	co_await Dissolve(1.0f);
	HideRenderer();
	Deactivate(true);
}

engine::Task DissolvingProjectile::Dissolve(float inDuration)
{
	const double end = engine::Time::Now() + inDuration;
	while (engine::Time::Now() < end)
	{
		const float left = static_cast<float>(end - engine::Time::Now()) / inDuration;
		SetCutoff(engine::Lerp(0.0f, DISSOLVED, engine::Clamp01(1.0f - left)));
		co_await engine::NextFrame();
	}
}

void DissolvingProjectile::SetCutoff(float inValue)
{
	static const engine::PropertyId CUT_OFF("_Cutoff");
	if (m_DissolveMaterial != nullptr)
	{
		m_DissolveMaterial->SetFloat(CUT_OFF, inValue);
	}
}
