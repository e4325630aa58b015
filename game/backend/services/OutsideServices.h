#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

// Optional third-party services. This build contains no implementation, so `Current` returns nullptr, and callers
// report that or go on without the service.

template <class Service>
class OutsideService
{
public:
	virtual ~OutsideService() = default;

	static Service* Current() { return s_Current.get(); }
	// nullptr removes it.
	static void SetCurrent(std::unique_ptr<Service> inService) { s_Current = std::move(inService); }

private:
	static inline std::unique_ptr<Service> s_Current;
};

// Attribution: counts milestones for the advertisers of the game.
class AttributionService : public OutsideService<AttributionService>
{
public:
	virtual void Start() = 0;
	virtual void SetCustomerUserId(const std::string& inId) = 0;
	virtual void TrackEvent(const std::string& inName, const std::map<std::string, std::string>& inValues) = 0;
};

// External analytics, in addition to the backend's own events.
class AnalyticsService : public OutsideService<AnalyticsService>
{
public:
	virtual void AddDesignEvent(const std::string& inName, std::optional<float> inValue) = 0;
	virtual void AddResourceEvent(bool inIsSource, const std::string& inCurrency, float inAmount,
	                              const std::string& inItemType, const std::string& inItemId) = 0;
	virtual void AddCustomEvent(const std::string& inName, const std::string& inFields) = 0; // JSON text
};

// Rewarded video ads.
class VideoAdService : public OutsideService<VideoAdService>
{
public:
	enum class Result
	{
		Failed,
		Skipped,
		Finished
	};

	virtual void Initialize(const std::string& inGameId, bool inIsTest) = 0;
	virtual bool IsReady(const std::string& inPlacement) = 0;
	virtual void Show(const std::string& inPlacement, std::function<void(Result)> inOnResult) = 0;
};

// Provides quality settings that suit the device.
class TuningService : public OutsideService<TuningService>
{
public:
	// The settings are JSON text; baseline settings are ignored.
	using OnSettings = std::function<void(const std::string& inSettings, bool inIsBaseline)>;

	virtual void Initialize(const std::string& inBuildVersion, OnSettings inOnSettings) = 0;
	virtual void StartTimedSnapshot(const std::string& inName, int inSeconds) = 0;
};

// A social network whose accounts players can link to their own.
class SocialService : public OutsideService<SocialService>
{
public:
	using OnLoggedIn = std::function<void(const std::string& inError)>; // empty on success

	virtual bool IsInitialized() = 0;
	virtual void Initialize(std::function<void()> inOnDone) = 0;
	virtual void LogIn(OnLoggedIn inOnDone) = 0;
	virtual bool IsLoggedIn() = 0;
	// Also discards the token.
	virtual void LogOut() = 0;
	virtual std::string AccessToken() = 0; // may be empty; never to be logged
	virtual std::string UserId() = 0;
};

// Local notifications: remind the player while the game isn't running.
class ReminderService : public OutsideService<ReminderService>
{
public:
	virtual void Schedule(int inId, std::int64_t inDelayMs, const std::string& inTitle,
	                      const std::string& inMessage) = 0;
	virtual void Cancel(int inId) = 0;
	virtual void ClearShown() = 0;
};
