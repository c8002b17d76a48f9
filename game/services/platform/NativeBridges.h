#pragma once

#include <string>

// Questions to a device's system. This platform has the same answer every time.

class NativeReviewRequest {
public:
    static void RequestReview() {}  // a rating without leaving the game
};

class BundleVersionBinding {
public:
    static const std::string& GetBundleVersion();  // the number of this build
};

enum class AVCaptureType { VideoCapture = 1, AudioCapture };
enum class AVCapturePermission { Unknown, Granted, Denied };

class AVPermissionBridge {
public:
    static AVCapturePermission GetAVCapturePermission(AVCaptureType) { return AVCapturePermission::Unknown; }
};

class WindowsGateway {};
