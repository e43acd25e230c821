using SDL;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>Passes the window's mouse, finger and keyboard events on to the app.</summary>
sealed unsafe class WindowInput(SDL_Window* window)
{
    const int MouseId = 0;

    bool typing;
    (Vector2 Top, Vector2 Bottom) caret;

    public void Handle(in SDL_Event next, Touches touches, Keyboard keyboard)
    {
        switch (next.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when next.button.Button == SDLButton.SDL_BUTTON_LEFT:
                touches.Down(ToPixels(next.button.x), ToPixels(next.button.y), MouseId);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when next.button.Button == SDLButton.SDL_BUTTON_LEFT:
                touches.Up(ToPixels(next.button.x), ToPixels(next.button.y), MouseId);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                touches.Move(ToPixels(next.motion.x), ToPixels(next.motion.y), MouseId);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                touches.Wheel(ToPixels(next.wheel.mouse_x), ToPixels(next.wheel.mouse_y), next.wheel.y);
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                touches.Down(next.tfinger.x * App.Screen.PixelWidth, next.tfinger.y * App.Screen.PixelHeight, FingerId(next.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                touches.Up(next.tfinger.x * App.Screen.PixelWidth, next.tfinger.y * App.Screen.PixelHeight, FingerId(next.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                touches.Cancel(FingerId(next.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                touches.Move(next.tfinger.x * App.Screen.PixelWidth, next.tfinger.y * App.Screen.PixelHeight, FingerId(next.tfinger));
                break;

            // Only finished text. What the player is still composing with an input method, as for Chinese, is shown by the input method itself.
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                keyboard.Type(next.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when KeyOf(next.key) is { } key:
                keyboard.Press(key, next.key.repeat);
                break;
        }
    }

    /// <summary>
    /// Turns the window's text input on while a text field has the focus, and off otherwise. Tells the system's input method where the caret is.
    /// </summary>
    public void UpdateTextInput(Keyboard keyboard)
    {
        bool wanted = keyboard.Focus != null;
        if (wanted != typing)
        {
            typing = wanted;
            if (typing)
                SDL_StartTextInput(window);
            else
                SDL_StopTextInput(window);
        }
        if (keyboard.Focus is { Caret: var (top, bottom) })
            MoveInputMethodTo((App.Screen.ToPixel(top), App.Screen.ToPixel(bottom)));
    }

    void MoveInputMethodTo((Vector2 Top, Vector2 Bottom) pixels)
    {
        if (pixels == caret)
            return;
        caret = pixels;
        var (top, bottom) = (caret.Top / SDL_GetWindowPixelDensity(window), caret.Bottom / SDL_GetWindowPixelDensity(window));
        var area = new SDL_Rect
        {
            x = (int)top.X,
            y = (int)top.Y,
            w = 1,
            h = (int)(bottom.Y - top.Y),
        };
        SDL_SetTextInputArea(window, &area, cursor: 0);
    }

    float ToPixels(float windowUnits) => windowUnits * SDL_GetWindowPixelDensity(window);

    static int FingerId(in SDL_TouchFingerEvent finger) => MouseId + 1 + (int)((ulong)finger.fingerID & 0xffff);

    Key? KeyOf(in SDL_KeyboardEvent pressed)
    {
        // Windows reports AltGr as Ctrl and Alt. Together with AltGr, the keys below type characters, such as the Polish "ą" or the Czech "#".
        bool command = (pressed.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0 && (pressed.mod & SDL_Keymod.SDL_KMOD_ALT) == 0;
        return pressed.key switch
        {
            SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_AC_BACK => Key.Escape,
            SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
            SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
            SDL_Keycode.SDLK_DELETE => Key.Delete,
            SDL_Keycode.SDLK_LEFT => Key.Left,
            SDL_Keycode.SDLK_RIGHT => Key.Right,
            SDL_Keycode.SDLK_HOME => Key.Home,
            SDL_Keycode.SDLK_END => Key.End,
            SDL_Keycode.SDLK_TAB => Key.Tab,
            // Ignored during text input, because the space bar then also arrives as typed text.
            SDL_Keycode.SDLK_SPACE when !typing => Key.Space,
            SDL_Keycode.SDLK_F1 => Key.F1,
            SDL_Keycode.SDLK_C when command => Key.Copy,
            SDL_Keycode.SDLK_X when command => Key.Cut,
            SDL_Keycode.SDLK_V when command => Key.Paste,
            SDL_Keycode.SDLK_A when command => Key.SelectAll,
            _ => null,
        };
    }
}
