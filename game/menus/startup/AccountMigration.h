#pragma once

#include "engine/core/Component.h"

#include <string>

// For players who take their account over into another program.

// Tells the service, once a device, who the player is there. It lives until the program ends.
class MigrationHelper final : public engine::Component
{
public:
	// The record is JSON text and holds the player's code: it goes to the service alone.
	void SaveMigrationInfo(std::string inRecord);

	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	engine::Task SendRecord(std::string inRecord);

	static inline engine::Ref<MigrationHelper> s_Instance;
};

// The message that tells the player of it.
class Migration_block_popup final : public engine::Component
{
public:
	// The code by which the other program finds his account.
	void CopyIdToClipboard();

	static void Describe(engine::TypeDescription& outType);
};
