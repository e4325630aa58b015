#include "engine/animation/ClipPlayer.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Rig.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace engine
{

namespace
{

const Registration<ClipPlayer> CLIP_PLAYER_REGISTRATION("ClipPlayer");

} // namespace

std::string_view ClipState::Name() const
{
	return Clip->Name;
}

float ClipState::Length() const
{
	return Clip->Length;
}

float ClipState::NormalizedTime() const
{
	return static_cast<float>(Time / Clip->Length);
}

void ClipState::SetNormalizedTime(float inTime)
{
	Time = static_cast<double>(inTime) * Clip->Length;
}

ClipPlayer::ClipPlayer() = default;
ClipPlayer::~ClipPlayer() = default;

void ClipPlayer::Describe(TypeDescription& outType)
{
	outType.Field("Clips", &ClipPlayer::SetClips);
	outType.Field("PlaysOnWake", &ClipPlayer::m_PlaysOnWake);
	outType.Operation("Play", static_cast<void (ClipPlayer::*)()>(&ClipPlayer::Play));
	outType.Operation("Stop", &ClipPlayer::Stop);
}

void ClipPlayer::SetClips(std::shared_ptr<AnimationClips> inClips)
{
	m_Clips = std::move(inClips);
	m_States.clear();
	for (const AnimationClip& clip : m_Clips->Clips)
	{
		m_States.emplace_back().Clip = &clip;
	}
	m_HasNewClips = true;
}

Rig& ClipPlayer::GetRig()
{
	if (m_Rig == nullptr)
	{
		m_Rig = std::make_unique<Rig>(Holder(), false);
	}
	// Reuses the rig, because it has stored the rest pose.
	if (std::exchange(m_HasNewClips, false))
	{
		std::vector<const AnimationClip*> clips;
		for (const ClipState& state : m_States)
		{
			clips.push_back(state.Clip);
		}
		m_Rig->SetClips(clips);
	}
	return *m_Rig;
}

ClipState* ClipPlayer::FindState(std::string_view inName)
{
	const auto found = std::find_if(m_States.begin(), m_States.end(),
	                                [inName](const ClipState& inState) { return inState.Name() == inName; });
	return found != m_States.end() ? &*found : nullptr;
}

void ClipPlayer::Play()
{
	if (!m_States.empty())
	{
		Play(m_States.front());
	}
}

void ClipPlayer::Play(std::string_view inName)
{
	if (ClipState* state = FindState(inName))
	{
		Play(*state);
	}
}

void ClipPlayer::Play(ClipState& outState)
{
	for (ClipState& state : m_States)
	{
		if (state.Layer == outState.Layer && &state != &outState && state.IsPlaying)
		{
			state.IsPlaying = false;
			state.Time = 0.0;
		}
	}
	if (!outState.IsPlaying && outState.Speed < 0.0f && outState.Time <= 0.0)
	{
		outState.Time = outState.Length();
	}
	outState.IsNew = !outState.IsPlaying;
	outState.IsPlaying = true;
}

void ClipPlayer::Stop()
{
	m_WaitsForWake = false;
	for (ClipState& state : m_States)
	{
		state.IsPlaying = false;
		state.Time = 0.0;
	}
}

bool ClipPlayer::IsPlaying() const
{
	return std::any_of(m_States.begin(), m_States.end(), [](const ClipState& inState) { return inState.IsPlaying; });
}

void ClipPlayer::Sample(float inSeconds)
{
	if (!m_States.empty())
	{
		Sample(m_States.front().Name(), inSeconds);
	}
}

void ClipPlayer::Sample(std::string_view inName, float inSeconds)
{
	if (const ClipState* state = FindState(inName))
	{
		Rig& rig = GetRig();
		rig.Begin();
		rig.Add(*state->Clip, state->Clip->Wrap(inSeconds), 1.0f);
		rig.EndLayer(1.0f, false);
		rig.Apply(false);
	}
}

void ClipPlayer::HandleEnabled()
{
	// Decided in HandleAnimation, so that another component can still call SetPlaysOnWake when it is created or
	// enabled.
	m_WaitsForWake = true;
}

void ClipPlayer::HandleAnimation()
{
	if (std::exchange(m_WaitsForWake, false) && m_PlaysOnWake)
	{
		Play();
	}
	m_Playing.clear();
	for (ClipState& state : m_States)
	{
		if (state.IsPlaying)
		{
			m_Playing.push_back(&state);
		}
	}
	if (!m_Playing.empty())
	{
		std::sort(m_Playing.begin(), m_Playing.end(), [](const ClipState* inA, const ClipState* inB) {
			return inA->Layer != inB->Layer ? inA->Layer < inB->Layer : inA < inB;
		});
		Step();
	}
}

void ClipPlayer::Step()
{
	std::vector<const ClipEvent*> passed;
	Rig& rig = GetRig();
	rig.Begin();
	for (ClipState* state : m_Playing)
	{
		const AnimationClip& clip = *state->Clip;
		const double before = state->Time;
		const bool isNew = std::exchange(state->IsNew, false);
		state->Time += isNew ? 0.0 : static_cast<double>(Time::Delta()) * state->Speed;
		clip.CollectEvents(before, state->Time, isNew, passed);
		rig.Add(clip, clip.Wrap(state->Time), 1.0f);
		rig.EndLayer(1.0f, false);
		const bool hasEnded = state->Speed < 0.0f ? state->Time <= 0.0 : state->Time >= clip.Length;
		if (hasEnded && !clip.IsLooping && !isNew)
		{
			state->IsPlaying = false;
			state->Time = 0.0;
		}
	}
	rig.Apply(false);
	// Keeps the clips alive, because a callback may replace them.
	const std::shared_ptr<AnimationClips> clips = m_Clips;
	for (const ClipEvent* event : passed)
	{
		event->Send(Holder());
	}
}

} // namespace engine
