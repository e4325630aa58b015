#include "game/server/host/ServerSettingsData.h"

#include "engine/core/Fields.h"

namespace
{

const engine::Registration<ServerSettingsData> SERVER_SETTINGS_DATA_REGISTRATION("ServerSettingsData");

} // namespace

void ServerSettingsData::Describe(engine::TypeDescription& outType)
{
	outType.Field("TitleId", &ServerSettingsData::TitleId);
	outType.Field("GameBuildVersion", &ServerSettingsData::GameBuildVersion);
	outType.Field("ServerHostDomain", &ServerSettingsData::ServerHostDomain);
	outType.Field("ServerHostRegion", &ServerSettingsData::ServerHostRegion);
	outType.Field("PlayFabApiEndpoint", &ServerSettingsData::PlayFabApiEndpoint);
	outType.Field("CustomData", &ServerSettingsData::CustomData);
	outType.Field("IsCustomLogFile", &ServerSettingsData::IsCustomLogFile);
	outType.Field("LogFilePath", &ServerSettingsData::LogFilePath);
	outType.Field("OutputFilesDirectory", &ServerSettingsData::OutputFilesDirectory);
	outType.Field("CopyLogFiles", &ServerSettingsData::CopyLogFiles);
}
