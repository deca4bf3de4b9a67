#include "platform/KSysAndroid.h"

#include "host/Device.h"

namespace {

// The device may return -1 while it does not know yet; it is then asked again next time.
int ask(int& answer, int (*question)())
{
    if (answer == -1)
        answer = question();
    return answer;
}

}

int KSysAndroid::getBrenmoPPI()
{
    return host::device::pixelsPerInch();
}

int KSysAndroid::getWaterfallPhoneBiggestSide()
{
    static int answer = -1;
    return ask(answer, host::device::waterfallInset);
}

int KSysAndroid::getSafeInsetBiggestSide()
{
    static int answer = -1;
    return ask(answer, host::device::safeInset);
}

bool KSysAndroid::isAppInstalled(const std::string& storeId)
{
    return host::device::isAppInstalled(storeId);
}
