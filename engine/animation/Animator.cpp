#include "engine/animation/Animator.h"

#include "engine/animation/AnimationStateMachine.h"
#include "engine/animation/AnimatorPose.h"
#include "engine/core/ComponentScheduler.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace engine
{

namespace
{

const Registration<Animator> ANIMATOR_REGISTRATION("Animator");

SceneObject* FindBone(const SceneObject& inObject, std::string_view inName)
{
	for (SceneObject* child : inObject.Children())
	{
		// Bones below another animator belong to that animator.
		if (child->GetComponent<Animator>() != nullptr)
		{
			continue;
		}
		SceneObject* found = child->Name() == inName ? child : FindBone(*child, inName);
		if (found != nullptr)
		{
			return found;
		}
	}
	return nullptr;
}

} // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::Describe(TypeDescription& outType)
{
	outType.Field("Controller", &Animator::SetController);
	outType.Field("Speed", &Animator::m_Speed);
	outType.Field("AppliesRootMotion", &Animator::m_AppliesRootMotion);
	outType.Field("Culling", &Animator::m_Culling);
}

void Animator::SetController(std::shared_ptr<AnimatorController> inController)
{
	if (inController == m_Controller)
	{
		return;
	}
	++m_Restarts;
	m_Controller = std::move(inController);
	m_Machine = m_Controller != nullptr ? std::make_shared<AnimationStateMachine>(m_Controller) : nullptr;
	if (m_IsInitialized)
	{
		Start();
	}
}

void Animator::HandleEnabled()
{
	if (!m_IsInitialized)
	{
		m_IsInitialized = true;
		Start();
	}
}

void Animator::Start()
{
	if (m_Machine == nullptr)
	{
		return;
	}
	if (m_Pose == nullptr)
	{
		m_Pose = std::make_unique<AnimatorPose>(Holder());
	}
	m_Pose->SetMachine(m_Machine);
	m_Pose->Invalidate();
}

void Animator::HandleDisabled()
{
	if (!Holder().IsActive())
	{
		m_IsInitialized = false;
		++m_Restarts;
		if (m_Machine != nullptr)
		{
			m_Machine->Restart();
		}
	}
}

void Animator::HandleAnimation()
{
	if (m_Machine != nullptr)
	{
		m_Machine->Step(Time::Delta() * std::max(m_Speed, 0.0f));
		m_Pose->Invalidate();
		if (m_AppliesRootMotion)
		{
			ApplyRootMotion();
		}
		RunCallbacks();
	}
}

void Animator::ApplyRootMotion()
{
	const BonePose motion = m_Machine->RootMotion();
	const Quaternion rotation = Holder().Rotation();
	Holder().SetPose(Holder().Position() + rotation * motion.Position, rotation * motion.Rotation);
}

void Animator::RunCallbacks()
{
	if (m_Machine->Notices.empty())
	{
		return;
	}
	// A callback may restart the animator, replace the controller, which releases the current state machine, or call
	// `Play`, which queues notices for the next step.
	const std::shared_ptr<AnimationStateMachine> machine = m_Machine;
	std::vector<AnimationStateMachine::PendingCallback> notices = std::exchange(machine->Notices, {});
	const int restarts = m_Restarts;
	for (std::size_t i = 0; i < notices.size() && restarts == m_Restarts; ++i)
	{
		const AnimationStateMachine::PendingCallback& callback = notices[i];
		if (callback.Event != nullptr)
		{
			callback.Event->Send(Holder());
			continue;
		}
		static constexpr void (StateBehaviour::*HANDLERS[])(Animator&, const AnimatorStateInfo&, int) = {
		    nullptr, &StateBehaviour::HandleStateEntered, &StateBehaviour::HandleStateUpdated,
		    &StateBehaviour::HandleStateLeft};
		StateBehaviour& behaviour = *machine->Behaviours[callback.Behaviour];
		const auto handler = HANDLERS[static_cast<int>(callback.Kind)];
		ComponentScheduler::Guard(*this, [&] { (behaviour.*handler)(*this, callback.State, callback.Layer); });
	}
	if (machine->Notices.empty())
	{
		notices.clear();
		machine->Notices = std::move(notices);
	}
}

bool Animator::IsInitialized() const
{
	return m_IsInitialized && m_Machine != nullptr;
}

const std::vector<AnimatorParameter>& Animator::Parameters() const
{
	static const std::vector<AnimatorParameter> none;
	return m_Controller != nullptr ? m_Controller->Parameters() : none;
}

bool Animator::HasParameter(AnimationId inId) const
{
	return m_Controller != nullptr && m_Controller->FindParameter(inId.Hash) >= 0;
}

void Animator::SetValue(AnimationId inId, double inValue)
{
	if (m_Machine != nullptr)
	{
		m_Machine->SetParameter(inId.Hash, inValue);
	}
}

void Animator::SetFloat(AnimationId inId, float inValue)
{
	SetValue(inId, inValue);
}

void Animator::SetInteger(AnimationId inId, int inValue)
{
	SetValue(inId, inValue);
}

void Animator::SetBool(AnimationId inId, bool inValue)
{
	SetValue(inId, inValue ? 1.0 : 0.0);
}

void Animator::SetTrigger(AnimationId inId)
{
	SetValue(inId, 1.0);
}

float Animator::GetFloat(AnimationId inId) const
{
	return m_Machine != nullptr ? static_cast<float>(m_Machine->Parameter(inId.Hash)) : 0.0f;
}

int Animator::GetInteger(AnimationId inId) const
{
	return m_Machine != nullptr ? static_cast<int>(m_Machine->Parameter(inId.Hash)) : 0;
}

bool Animator::GetBool(AnimationId inId) const
{
	return m_Machine != nullptr && m_Machine->Parameter(inId.Hash) != 0.0;
}

int Animator::LayerCount() const
{
	return m_Machine != nullptr ? static_cast<int>(m_Machine->Layers().size()) : 0;
}

AnimatorStateInfo Animator::CurrentState(int inLayer) const
{
	return inLayer < LayerCount() ? m_Machine->Describe(inLayer, m_Machine->Layers()[inLayer].Current)
	                              : AnimatorStateInfo();
}

AnimatorStateInfo Animator::NextState(int inLayer) const
{
	return inLayer < LayerCount() ? m_Machine->Describe(inLayer, m_Machine->Layers()[inLayer].Next)
	                              : AnimatorStateInfo();
}

float Animator::LayerWeight(int inLayer) const
{
	return inLayer < LayerCount() ? m_Machine->Layers()[inLayer].Weight : 0.0f;
}

void Animator::Play(AnimationId inState, float inNormalizedTime)
{
	if (m_Machine != nullptr)
	{
		m_Machine->Play(inState.Hash, inNormalizedTime);
	}
}

SceneObject* Animator::Bone(BodyBone inBone) const
{
	return inBone != BodyBone::LastBone ? FindBone(Holder(), EnumName(inBone)) : nullptr;
}

std::vector<StateBehaviour*> Animator::AllBehaviours() const
{
	std::vector<StateBehaviour*> all;
	for (std::size_t i = 0; m_Machine != nullptr && i < m_Machine->Behaviours.size(); ++i)
	{
		all.push_back(m_Machine->Behaviours[i].get());
	}
	return all;
}

} // namespace engine
