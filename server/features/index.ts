// Every feature's part of the server registers its answers when it is loaded.
import './chat'
import './dictionaries'
import './signin'
