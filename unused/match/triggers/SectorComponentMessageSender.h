#pragma once

#include "game/match/triggers/TriggerDefs.h"
#include "game/presentation/sectors/SectorComponent.h"

#include <vector>

class MessageReceiver;

// Enables and disables objects of the level together with the visibility of its sector.
class SectorComponentMessageSender final : public SectorComponent
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void Send(TriggerDefs::Message inMessage);

	std::vector<engine::Ref<MessageReceiver>> m_MessageReceivers;
};
