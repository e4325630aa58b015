/*
 * Tints one material of the object's renderer for 0.3 seconds after a hit. The damage event starts
 * a task that blends from the flash colour back to the material's own, frame by frame.
 */
#include "unused/characters/health/MaterialStatus.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/core/scene/TimedObject.h"

namespace
{

const engine::Registration<MaterialStatus> MATERIAL_STATUS_REGISTRATION("MaterialStatus");

constexpr float FLASH_SECONDS = 0.3f;

} // namespace

void MaterialStatus::Describe(engine::TypeDescription& outType)
{
	ObjectStatus::Describe(outType);
	outType.Field("m_MaterialIndex", &MaterialStatus::m_MaterialIndex);
	outType.Field("m_Color", &MaterialStatus::m_Color);
}

void MaterialStatus::HandleCreated()
{
	ObjectStatus::HandleCreated();
	m_Renderer = GetComponent<engine::Renderer>();
}

void MaterialStatus::HandleEnabled()
{
	Listen(OnDamageReceived, &MaterialStatus::HandleDamage);
}

void MaterialStatus::HandleDamage(float, float, float, DamageType, const HitInfo*, bool)
{
	// The new number ends a flash that is still running, so two don't keep tinting the same
	// material.
	StartTask(Flash(++m_CoroutineID));
}

engine::Task MaterialStatus::Flash(int inId)
{
	// A negative index becomes a huge unsigned number, so the one comparison below rejects it too.
	const auto index = static_cast<std::size_t>(m_MaterialIndex);
	if (!m_Renderer || index >= m_Renderer->MaterialInstances().size())
	{
		co_return;
	}
	const std::shared_ptr<engine::Material> material = m_Renderer->MaterialInstances()[index];
	const TimeManipulation::TimedObjectNotCompensate timer(FLASH_SECONDS);
	while (engine::Time::Now() < timer && inId == m_CoroutineID)
	{
		// Restores the material's colour between frames, because other code may change it.
		const engine::Color own = material->MainColor();
		// At a timer value of 0.25, the colour is a quarter of the way from m_Color to the
		// material's own.
		material->SetMainColor(engine::Lerp(m_Color, own, timer.Normalized01()));
		co_await engine::EndOfFrame();
		material->SetMainColor(own);
		co_await engine::NextFrame();
	}
}
