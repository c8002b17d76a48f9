#pragma once

#include <string>

// Questions to a phone's system. This platform has the same answer every time.

class NativeReviewRequest {
public:
    static void RequestReview() {}  // a rating without leaving the game
};

class BundleVersionBinding {
public:
    static std::string GetBundleVersion() { return {}; }  // of an installed package, which a desktop build is not
};

enum class AVCaptureType { VideoCapture = 1, AudioCapture };
enum class AVCapturePermission { Unknown, Granted, Denied };

class AVPermissionBridge {
public:
    static AVCapturePermission GetAVCapturePermission(AVCaptureType) { return AVCapturePermission::Unknown; }
};

class WindowsGateway {};
