#pragma once

#include "engine/core/Component.h"

#include <string>

// Migration of accounts to another program.

// Sends the player's migration record to the backend, once per device. Lives until the program ends.
class MigrationHelper final : public engine::Component
{
public:
	// inRecord is JSON and contains the player's secret code. Send it only to the backend.
	void SaveMigrationInfo(std::string inRecord);

	void HandleEnabled() override;

private:
	engine::Task SendRecord(std::string inRecord);

	static inline engine::Ref<MigrationHelper> s_Instance;
};

// Notice that tells the player about the migration.
class Migration_block_popup final : public engine::Component
{
public:
	// Copies the code with which the other program finds the account.
	void CopyIdToClipboard();

	static void Describe(engine::TypeDescription& outType);
};
