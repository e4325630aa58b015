#include "game/backend/services/BackendService.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"

namespace
{

// Runs the answers of the missing backend, which must not come inside the requests.
class MissingBackend final : public engine::Component
{
public:
	engine::Task Refuse(BackendService::ErrorCallback inOnError)
	{
		co_await engine::NextFrame();
		inOnError("There is no backend");
		Holder().Destroy();
	}
};
const engine::Registration<MissingBackend> MISSING_BACKEND_REGISTRATION("MissingBackend");

void RefuseLater(BackendService::ErrorCallback inOnError)
{
	engine::SceneObject& request = engine::SceneObject::Create("BackendRequest");
	request.SurviveSceneLoads();
	auto& backend = request.AddComponent<MissingBackend>();
	backend.StartTask(backend.Refuse(std::move(inOnError)));
}

class NoService final : public BackendService
{
public:
	void GetCatalogItems(const std::string&, CatalogCallback, ErrorCallback inOnError) override
	{
		RefuseLater(std::move(inOnError));
	}
};

std::unique_ptr<BackendService>& Service()
{
	static std::unique_ptr<BackendService> service = std::make_unique<NoService>();
	return service;
}

} // namespace

void BackendService::GetTitleData(TitleDataCallback, ErrorCallback inOnError)
{
	RefuseLater(std::move(inOnError));
}

BackendService& BackendService::Current()
{
	return *Service();
}

void BackendService::SetCurrent(std::unique_ptr<BackendService> inService)
{
	Service() = inService != nullptr ? std::move(inService) : std::make_unique<NoService>();
}
