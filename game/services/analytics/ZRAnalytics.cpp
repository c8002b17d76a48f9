/*
 * Writes one log line for a video advert's start, its end and its closing, and does nothing else
 * with them.
 */
#include "game/services/analytics/ZRAnalytics.h"

#include "game/foundation/diagnostics/ZRLog.h"

void ZRAnalytics::OnVideoAdvertStarted() { ZRLog::Write("ZRAnalytics: a video advert has started"); }

void ZRAnalytics::OnVideoAdvertFinished() { ZRLog::Write("ZRAnalytics: a video advert has reached its end"); }

void ZRAnalytics::OnVideoAdvertClosed() { ZRLog::Write("ZRAnalytics: a video advert has been closed"); }
