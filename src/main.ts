/*
 * Runs the polyfills before the other modules, then starts the app with `HomeTab`.
 */
import './app/polyfills'
import './styles/base.css'
import 'virtual:kit.css'
import './styles/look.css'
import { startApp } from './app/startApp'
import HomeTab from './pages/tabBar/index/index.vue'

void startApp(HomeTab)
