#include "game/menus/startup/AccountMigration.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/input/Input.h"
#include "engine/web/WebRequest.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/core/messages/Messenger.h"

using engine::Log;

namespace
{

const engine::Registration<MigrationHelper> MIGRATION_HELPER("MigrationHelper");
const engine::Registration<Migration_block_popup> MIGRATION_BLOCK_POPUP("Migration_block_popup");

constexpr const char* SAVED_PREFERENCE = "MigrationDataSaved";

} // namespace

void MigrationHelper::HandleEnabled()
{
	// The first scene creates another one at each restart of the game.
	if (s_Instance && s_Instance != this)
	{
		Holder().Destroy();
		return;
	}
	s_Instance = this;
	Messenger<std::string>::Listen(this, Messages::SaveMigrationData, &MigrationHelper::SaveMigrationInfo);
	Holder().SurviveSceneLoads();
}

void MigrationHelper::SaveMigrationInfo(std::string inRecord)
{
	Log::Warning("save migration event received");
	StartTask(SendRecord(std::move(inRecord)));
}

engine::Task MigrationHelper::SendRecord(std::string inRecord)
{
	if (PfPlayerData::AccountInfo.TitleInfo.DisplayName.empty())
	{
		Log::Warning("User has no display name and no progression to save. Returning.");
		co_return;
	}
	if (engine::Preferences::Number(SAVED_PREFERENCE) == 1)
	{
		Log::Warning("User data already saved. Returning");
		co_return;
	}
	Log::Warning("Sending the migration record");
	const BackendService& backend = BackendService::Current();
	engine::WebRequest request({.Url = backend.Address() + "/origin",
	                            .Method = "POST",
	                            .Headers = {{"Accept", "application/json"},
	                                        {"Content-Type", "application/json"},
	                                        {"X-Authentication-Client", backend.SessionTicket()}},
	                            .Body = std::move(inRecord)});
	co_await request;
	const engine::WebResponse& response = request.Answer();
	if (!response.Error.empty())
	{
		Log::Warning("HTTP ERROR: {}", response.Error);
		co_return;
	}
	Log::Warning("HTTP RESULT: {}", response.Text);
	// If the backend refuses it, it is sent again after the next login.
	if (response.Status >= 200 && response.Status < 300)
	{
		engine::Preferences::SetNumber(SAVED_PREFERENCE, 1);
	}
}

void Migration_block_popup::Describe(engine::TypeDescription& outType)
{
	outType.Operation("CopyIdToClipboard", &Migration_block_popup::CopyIdToClipboard);
}

void Migration_block_popup::CopyIdToClipboard()
{
	engine::Input::SetClipboard(PfAuthentication::GenerateMigrationCode(PfPlayerData::PlayerId));
}
