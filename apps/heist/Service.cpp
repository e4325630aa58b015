#include "apps/heist/Service.h"

#include "apps/heist/Options.h"
#include "engine/web/WebRequest.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/services/WebBackend.h"

#include <stdexcept>

WebBackend* UseService(const Options& inOptions)
{
	if (!inOptions.Has("service"))
	{
		return nullptr;
	}
	engine::WebRequest::SetOwnAuthorities(Secret("HEIST_CA_FILE"));
	try
	{
		auto backend = std::make_unique<WebBackend>(inOptions.Text("service"),
		                                            inOptions.Text("title", std::string(PlayFabTitleIds::Ostrane)));
		WebBackend* used = backend.get();
		BackendService::SetCurrent(std::move(backend));
		return used;
	}
	catch (const std::invalid_argument&)
	{
		EndWithUsage("--service takes an address that begins with https://, or with http:// on this machine");
	}
}
