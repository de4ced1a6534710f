#pragma once
// The few system types that every library below and above uses: handles, result codes, rectangles. Widths
// are those of the system's first home: a "long" of that time has 32 bits and is written int32_t here.

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

using HRESULT = int32_t;
using BOOL = int32_t;
using UINT = uint32_t;
using DWORD = uint32_t;
using WPARAM = uintptr_t;
using LPARAM = intptr_t;
using LRESULT = intptr_t;
using UINT_PTR = uintptr_t;
using COLORREF = uint32_t;  // 0x00BBGGRR

constexpr bool SUCCEEDED(HRESULT result) {
    return result >= 0;
}
constexpr bool FAILED(HRESULT result) {
    return result < 0;
}

constexpr HRESULT kOk = 0;
constexpr HRESULT kErrFailure = HRESULT(0x80004005);
constexpr HRESULT kErrBadArgument = HRESULT(0x80070057);
constexpr HRESULT kErrNoMemory = HRESULT(0x8007000E);

struct RECT {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
};
using tagRECT = RECT;
struct POINT {
    int32_t x = 0, y = 0;
};
struct SIZE {
    int32_t cx = 0, cy = 0;
};
struct GUID {
    uint32_t Data1;
    uint16_t Data2, Data3;
    uint8_t Data4[8];
};

using HWND = struct HostWindow*;
using HMENU = struct HostMenu*;
using HINSTANCE = struct HostModule*;  // code and resources of one library
using HMODULE = HINSTANCE;
using HGLOBAL = struct HostBlock*;  // movable block

struct HostGdiObject {
    virtual ~HostGdiObject() = default;
};
using HGDIOBJ = HostGdiObject*;
struct HostBitmap : HostGdiObject {
    int32_t width = 0, height = 0;
    std::vector<COLORREF> pixels;
};
using HBITMAP = HostBitmap*;
using HFONT = struct HostFont*;  // derives from HostGdiObject

using WNDPROC = LRESULT (*)(HWND, UINT, WPARAM, LPARAM);
using TIMERPROC = void (*)(HWND, UINT, UINT_PTR id, DWORD tick);

// UTF-8 both ways; empty when a text cannot be converted.
std::wstring Widen(const char* text);
std::string Narrow(const wchar_t* text);
