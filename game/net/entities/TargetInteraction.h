#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/match/objects/TargetKind.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

class HumanGameData;
class ITargetedObject;
struct ClientHolder;

// Beside or below a thing that is used by standing before it. The server watches every human: who is near, faces the
// thing and may use it, does so; nobody asks for it. Without a network it watches the player at this machine.
class TargetInteraction final : public engine::Component
{
public:
	using TargetKind = ::TargetKind;
	using TargetState = ::TargetState;

	ITargetedObject* TargetObject() const { return m_TargetObject.Get(); }
	void SetTargetObject(engine::Ref<ITargetedObject> inObject) { m_TargetObject = std::move(inObject); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleUpdate() override;

private:
	// A human who may come to use it.
	struct ClientWatchInfo;

	float m_Distance = 1.0f;
	float m_PlayerOffsetY = 0.5f;
	float m_InteractionSector = 60.0f; // degrees, from edge to edge

	engine::Ref<ITargetedObject> m_TargetObject;
};
