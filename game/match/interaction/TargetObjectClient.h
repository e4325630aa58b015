#pragma once

#include "engine/core/Event.h"
#include "game/match/interaction/TargetKind.h"

// What the local player is using, as received from the server.
class TargetObjectClient
{
public:
	engine::Event<TargetState> OnStateChanged;

	TargetState State() const { return m_State; }
	void SetState(TargetState inState)
	{
		if (m_State != inState)
		{
			m_State = inState;
			OnStateChanged(inState);
		}
	}
	float Progress() const { return m_Progress; } // 0 to 1
	void SetProgress(float inProgress) { m_Progress = inProgress; }
	::TargetKind TargetKind() const { return m_TargetKind; }
	void SetTargetKind(::TargetKind inKind) { m_TargetKind = inKind; }

private:
	TargetState m_State = TargetState::Stopped;
	float m_Progress = 0.0f;
	::TargetKind m_TargetKind = ::TargetKind::None;
};
