#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

// Services of others that the game can use when a build brings them. This one brings none: each is absent, and those
// who ask say so or go on without it.

template <class Service>
class OutsideService
{
public:
	virtual ~OutsideService() = default;

	static Service* Current() { return s_Current.get(); }
	// None takes it away.
	static void SetCurrent(std::unique_ptr<Service> inService) { s_Current = std::move(inService); }

private:
	static inline std::unique_ptr<Service> s_Current;
};

// Counts milestones for those who advertise the game.
class AttributionService : public OutsideService<AttributionService>
{
public:
	virtual void Start() = 0;
	virtual void SetCustomerUserId(const std::string& inId) = 0;
	virtual void TrackEvent(const std::string& inName, const std::map<std::string, std::string>& inValues) = 0;
};

// Collects what players do, beside the backend's own events.
class AnalyticsService : public OutsideService<AnalyticsService>
{
public:
	virtual void AddDesignEvent(const std::string& inName, std::optional<float> inValue) = 0;
	virtual void AddResourceEvent(bool inIsSource, const std::string& inCurrency, float inAmount,
	                              const std::string& inItemType, const std::string& inItemId) = 0;
	virtual void AddCustomEvent(const std::string& inName, const std::string& inFields) = 0; // JSON text
};

// Shows videos for which the player gets something.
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

// Knows which settings suit a machine.
class TuningService : public OutsideService<TuningService>
{
public:
	// The settings are JSON text; the baseline ones say nothing.
	using OnSettings = std::function<void(const std::string& inSettings, bool inIsBaseline)>;

	virtual void Initialize(const std::string& inBuildVersion, OnSettings inOnSettings) = 0;
	virtual void StartTimedSnapshot(const std::string& inName, int inSeconds) = 0;
};

// A social network whose accounts players can link to their own.
class SocialService : public OutsideService<SocialService>
{
public:
	using OnLoggedIn = std::function<void(const std::string& inError)>; // empty for none

	virtual bool IsInitialized() = 0;
	virtual void Initialize(std::function<void()> inOnDone) = 0;
	virtual void LogIn(OnLoggedIn inOnDone) = 0;
	virtual bool IsLoggedIn() = 0;
	// Lets go of the token, too.
	virtual void LogOut() = 0;
	virtual std::string AccessToken() = 0; // empty for none; never to be logged
	virtual std::string UserId() = 0;
};

// Reminds the player on his device while the game isn't running.
class ReminderService : public OutsideService<ReminderService>
{
public:
	virtual void Schedule(int inId, std::int64_t inDelayMs, const std::string& inTitle,
	                      const std::string& inMessage) = 0;
	virtual void Cancel(int inId) = 0;
	virtual void ClearShown() = 0;
};
