/*
 * Runs a small demonstration in which crates from a pool are sent off at intervals and a door
 * reacts to what reaches it. CrateChute creates the pool, spaces out the drops in a task and quits
 * the program at the end. GreetingDoor works on its own, driven by its trigger and by the
 * operation registered as OnDoorOpen.
 */
#include "game/sample/SampleLevel.h"

#include "game/core/text/TextBase.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"

namespace
{

const engine::Registration<CrateChute> CHUTE("CrateChute");
const engine::Registration<GreetingDoor> DOOR("GreetingDoor");

} // namespace

void CrateChute::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Crate", &CrateChute::m_Crate);
	outType.Field("m_CrateCount", &CrateChute::m_CrateCount);
	outType.Field("m_SecondsBetween", &CrateChute::m_SecondsBetween);
}

void CrateChute::HandleStarted()
{
	const auto watch = [](PooledRigidbody& inCrate) {
		inCrate.OnDeactivated.Add([](PooledComponentBase&) { engine::Log::Information("a crate is back"); });
	};
	m_Pool =
	    SceneObjectPool<PooledRigidbody>::CreatePool(2, {m_Crate}, &engine::SceneObject::Create("Crates"), this, watch);
	StartTask(DropCrates());
}

void CrateChute::HandleDestroyed()
{
	// The pool does not exist if the object is destroyed before HandleStarted.
	if (m_Pool != nullptr)
	{
		m_Pool->DestroyPool();
	}
}

engine::Task CrateChute::DropCrates()
{
	for (int i = 1; i <= m_CrateCount; ++i)
	{
		co_await engine::Seconds(m_SecondsBetween);
		PooledRigidbody* crate = m_Pool->Acquire(Holder().Position(), Holder().Rotation());
		if (crate == nullptr)
		{
			// A turn without a free crate is used up, not repeated, so fewer than m_CrateCount
			// crates may drop.
			continue;
		}
		engine::Log::Information("crate " + std::to_string(i) + " is on its way");
		crate->Activate();
	}
	co_await engine::Seconds(4.0);
	engine::Application::Quit();
}

void GreetingDoor::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Door", &GreetingDoor::m_Door);
	outType.Operation("OnDoorOpen", &GreetingDoor::HandleDoorOpen);
}

void GreetingDoor::HandleTriggerEntered(engine::Collider& inCollider)
{
	engine::Log::Information(inCollider.Holder().Name() + " has reached the door");
	// Every arrival is logged, but only the first one plays the clip.
	if (!m_IsOpen && m_Door)
	{
		m_IsOpen = true;
		m_Door->Play("Open");
	}
}

void GreetingDoor::HandleDoorOpen()
{
	using TextLocalization::TextBase;
	// The language is a setting of the whole program, so it is kept as a copy and put back after
	// the loop.
	const std::string before = TextBase::CurrentLanguage();
	for (const std::string& language : TextBase::AvailableLanguageNames())
	{
		TextBase::SetCurrentLanguageName(language);
		engine::Log::Information("the door is open: " + TextBase::Get("Sample_Greeting"));
	}
	TextBase::SetCurrentLanguage(before);
}
