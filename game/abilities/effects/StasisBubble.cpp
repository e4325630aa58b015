/*
 * Restart gives each run a new task ID, moves and scales the bubble around its target, freezes a
 * body of normal weight and starts the coroutines for the tint, the burst and the release. They
 * share m_TaskID and m_WantRun: a new ID outdates the waiting ones, while a cleared m_WantRun only
 * cuts their waits short. Restart hands the current duration and target to these tasks, so
 * SetTarget and SetDuration must come before it.
 */
#include "game/abilities/effects/StasisBubble.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Renderer.h"
#include "game/ai/bodies/EnemyInitializer.h"
#include "game/ai/bodies/HumanController.h"
#include "game/ai/framework/BasicBrain.h"
#include "game/characters/health/ObjectStatus.h"

using engine::Color;
using engine::Vector3;

namespace
{

const engine::Registration<StasisBubble> STASIS_BUBBLE_REGISTRATION("StasisBubble");

constexpr float SOUND_BEFORE = 1.0f;
constexpr float FLASH_SECONDS = 0.5f;
constexpr float FADE_SECONDS = 0.3f;
constexpr float SPARE_ROOM = 1.2f;
constexpr float USUAL_SIZE = 2.0f;
constexpr Color WHITE{1.0f, 1.0f, 1.0f, 1.0f};
constexpr Color BLACK{0.0f, 0.0f, 0.0f, 1.0f};

// Only bodies of normal weight are held.
HumanController* BodyToHold(const BasicBrain* inTarget)
{
	const engine::SceneObject* root = inTarget != nullptr ? inTarget->Memory().RootTransform.Get() : nullptr;
	auto* body = root != nullptr ? root->GetComponent<HumanController>() : nullptr;
	const bool isHeld = body != nullptr && inTarget->WeightCategory == EnemyDefs::WeightCategories::Normal;
	return isHeld && body->CanDoRagdoll() ? body : nullptr;
}

} // namespace

void StasisBubble::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioSource", &StasisBubble::m_AudioSource);
	outType.Field("m_ObjectStatus", &StasisBubble::m_ObjectStatus);
}

void StasisBubble::HandleCreated()
{
	m_Renderer = GetComponent<engine::MeshRenderer>();
	m_OriginalColor = m_Renderer ? m_Renderer->Tint() : WHITE;
}

void StasisBubble::SetDuration(float inSeconds)
{
	m_Duration = inSeconds;
	if (m_ObjectStatus)
	{
		m_ObjectStatus->SetHPDoDamage(m_ObjectStatus->MaximumHP());
	}
}

void StasisBubble::Restart()
{
	// Must be true before the tasks start, because WaitFor returns at once while it is false.
	m_WantRun = true;
	const int id = ++m_TaskID;
	EnvelopTarget();
	if (HumanController* body = BodyToHold(m_Target.Get()))
	{
		body->SwitchToFreeze();
		StartTask(Unfreeze(m_Target, m_Duration, id));
	}
	StartTask(Flash(WHITE, m_OriginalColor, FLASH_SECONDS));
	StartTask(Burst(m_Duration, id));
}

void StasisBubble::ForceStop()
{
	// The new ID makes a pending Unfreeze skip the release, so the body stays frozen. A wait of 0
	// - 1 seconds is already over, so the sound starts at once.
	StartTask(Burst(0.0f, ++m_TaskID));
}

void StasisBubble::EnvelopTarget()
{
	const engine::SceneObject* root = m_Target ? m_Target->Memory().RootTransform.Get() : nullptr;
	if (root == nullptr)
	{
		return;
	}
	const auto* renderer = root->GetComponentInChildren<engine::Renderer>();
	const bool isBot = root->GetComponent<EnemyInitializer>() != nullptr && renderer != nullptr;
	// The largest side sets a uniform scale: bounds of 1 x 2 x 1 give 2 * 1.2 = 2.4. Anything but
	// a bot with a renderer gets 2.
	const Vector3 size = isBot ? renderer->Bounds().Size() * SPARE_ROOM : Vector3::One() * USUAL_SIZE;
	Holder().SetPosition(isBot ? renderer->Bounds().Center : root->Position());
	Holder().SetLocalScale(Vector3::One() * std::max({size.X, size.Y, size.Z}));
}

engine::Task StasisBubble::WaitFor(float inSeconds, int inTaskID)
{
	const double end = engine::Time::Now() + inSeconds;
	while (inTaskID == m_TaskID && m_WantRun && engine::Time::Now() < end)
	{
		co_await engine::NextFrame();
	}
}

engine::Task StasisBubble::Burst(float inAfter, int inTaskID)
{
	// With 30 seconds, the sound starts at 29, the flash to white at 30 and the fade at 30.5.
	co_await WaitFor(inAfter - SOUND_BEFORE, inTaskID);
	if (inTaskID != m_TaskID)
	{
		co_return;
	}
	if (m_AudioSource)
	{
		m_AudioSource->Play();
	}
	co_await engine::Seconds(SOUND_BEFORE);
	co_await Flash(m_OriginalColor, WHITE, FLASH_SECONDS);
	if (inTaskID == m_TaskID)
	{
		co_await Flash(WHITE, BLACK, FADE_SECONDS);
	}
	if (inTaskID == m_TaskID)
	{
		Holder().SetActive(false);
	}
}

engine::Task StasisBubble::Unfreeze(engine::Ref<BasicBrain> inTarget, float inAfter, int inTaskID)
{
	co_await WaitFor(inAfter, inTaskID);
	co_await engine::Seconds(FLASH_SECONDS);
	// The target is looked up again, since it may be gone or unable to ragdoll after the wait.
	// With 30 seconds this happens at 30.5, when the flash to white ends.
	HumanController* body = inTaskID == m_TaskID ? BodyToHold(inTarget.Get()) : nullptr;
	if (body != nullptr)
	{
		body->SwitchToUnFreeze(true);
		body->StartTask(body->SwitchToRagdoll(0.0f, -Vector3::Up(), true));
	}
}

engine::Task StasisBubble::Flash(Color inFrom, Color inTo, float inSeconds)
{
	const double start = engine::Time::Now();
	float share = 0.0f;
	while (m_Renderer && share < 1.0f)
	{
		// Clamping makes the last pass set exactly inTo. inSeconds must be above zero, as it
		// divides.
		share = engine::Clamp01(static_cast<float>(engine::Time::Now() - start) / inSeconds);
		m_Renderer->SetTint(engine::Lerp(inFrom, inTo, share));
		co_await engine::NextFrame();
	}
}
